import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState, type Ref } from 'react';
import { Animated, Easing, StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { knownAspect } from '#/components/canvas/momentAspect';
import { IconButton } from '#/components/IconButton';
import { HeartGradient } from '#/components/icons/HeartGradient';
import { Icon } from '#/components/icons/Icon';
import type { ScreenRect } from '#/components/measure';
import { useHeartBursts } from '#/components/motion/heartBursts';
import { fadeAway } from '#/components/motion/fadeAway';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { PopupModal } from '#/components/overlay/AppModal';
import type { Point } from '#/components/pointIn';
import { Touchable } from '#/components/Touchable';
import type { MomentPost } from '#/contract/moments';
import { createDoubleTap, tappedAt } from '#/lib/doubleTap';
import { fmtCount } from '#/lib/fmtCount';
import { useMomentActions } from '#/lib/moments/momentMarks';
import type { VisualFeedTracker } from '#/lib/moments/viewTracker';
import { isLedAway } from '#/lib/overlayCount';
import { pause } from '#/lib/pause';
import { onPostDeleted } from '#/lib/posts/postEvents';
import { NATIVE } from '#/platform/motion';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import { useFrameSize } from '#/platform/window';
import { nameOf } from '../card/Caption';
import { useMomentVideo } from './useMomentVideo';
import { useViewerTouch } from './useViewerTouch';
import { VideoBar } from './VideoBar';
import { ViewerMedia } from './ViewerMedia';
import { frameFor, startFor } from './viewerFrame';

export interface MomentViewerItem {
  post: MomentPost;
  /** Where the card shows the Moment. */
  rect: ScreenRect | null;
  /** Seconds. */
  startAt?: number;
  /** Where the card shows it by now; null when it is gone. */
  remeasure?: () => Promise<ScreenRect | null>;
}

interface Props {
  /** null: nothing is open. */
  item: MomentViewerItem | null;
  token: string;
  onClose: () => void;
  /** Hears what is watched. */
  tracker?: VisualFeedTracker;
}

const DOUBLE_TAP_MS = 250;
const REMEASURE_MS = 60;
const CLOSE_MS = 230;
const LATEST_END_MS = 450;

/** Keeps the controls readable on a bright Moment. */
const SHADE = {
  colors: ['rgba(0,0,0,0)', 'rgba(0,0,0,0.5)', 'rgba(0,0,0,0.65)'],
  locations: [0, 0.5, 1],
} as const;

/** One Moment over the whole window, grown out of its card. */
export function MomentViewer({ item, ...props }: Props) {
  const viewer = useRef<{ close: () => void }>(null);
  if (!item) return null;
  const { post } = item;
  return (
    <PopupModal
      hides
      label={post.mine ? 'Your Moment' : `Moment of ${nameOf(post)}`}
      onRequestClose={() => viewer.current?.close()}
    >
      <Viewer key={post.id} ref={viewer} item={item} {...props} />
    </PopupModal>
  );
}

interface ViewerProps extends Props {
  item: MomentViewerItem;
  ref: Ref<{ close: () => void }>;
}

function Viewer({ item, token, tracker, onClose, ref }: ViewerProps) {
  const { post, rect, remeasure, startAt = 0 } = item;
  const { id } = post;
  const isVideo = post.media_kind === 'video';
  const window = useFrameSize();
  const insets = useSafeAreaInsets();
  const actions = useMomentActions(post, token);
  const video = useMomentVideo(post, startAt);
  const hearts = useHeartBursts();
  const centre = useCentreIcon();
  const [muted, setMuted] = useState(false);

  const aspect = post.aspect || knownAspect(post) || (rect?.h ? rect.w / rect.h : 1);
  const frame = frameFor(window, aspect);
  const [start, setStart] = useState(() => startFor(window, frame, aspect, rect));
  const open = useAnimatedValue(0);
  const shown = useAnimatedValue(1);
  useEffect(() => {
    const spring = { stiffness: 270, damping: 21, mass: 0.85, useNativeDriver: NATIVE };
    Animated.spring(open, { toValue: 1, ...spring }).start();
  }, [open]);

  const leaving = useRef<'closing' | 'gone' | null>(null);
  const [isDoubleTap] = useState(() => createDoubleTap(DOUBLE_TAP_MS));
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(waiting.current), []);

  const touch = useViewerTouch({ zooms: !isVideo, onTap: tap, onThrow: () => void close() });

  function finish() {
    if (leaving.current === 'gone') return;
    leaving.current = 'gone';
    video.stop();
    onClose();
  }
  async function close() {
    if (leaving.current) return;
    leaving.current = 'closing';
    clearTimeout(waiting.current);
    setTimeout(finish, LATEST_END_MS);
    if (isLedAway()) {
      fadeAway(shown).start(finish);
      return;
    }
    // The card may have moved with its list meanwhile.
    const now = await Promise.race([remeasure?.().catch(() => null), remeasure && pause(REMEASURE_MS)]);
    if (now) setStart(startFor(window, frame, aspect, now));
    touch.rest();
    const easing = Easing.bezier(0.22, 0.9, 0.3, 1);
    Animated.timing(open, { toValue: 0, duration: CLOSE_MS, easing, useNativeDriver: NATIVE }).start(finish);
  }
  useImperativeHandle(ref, () => ({ close: () => void close() }));
  const leave = useEffectEvent(() => void close());
  useEffect(() => onPostDeleted((gone) => gone === id && leave()), [id]);

  function tap(at: Point, event: GestureResponderEvent) {
    clearTimeout(waiting.current);
    if (!isDoubleTap(tappedAt(event))) {
      waiting.current = setTimeout(single, DOUBLE_TAP_MS);
      return;
    }
    hearts.spawn(at.x, at.y);
    actions.like(true);
  }
  function single() {
    if (isVideo) toggle();
    else if (touch.isZoomed()) touch.unzoom();
    else void close();
  }
  function toggle() {
    centre.pop(video.toggle() ? 'play' : 'pause');
  }

  const from = (value: number, rest: number) =>
    open.interpolate({ inputRange: [0, 1], outputRange: [value, rest] });
  const fade = (reach: number, rest: number) =>
    touch.drag.interpolate({
      inputRange: [-reach, 0, reach],
      outputRange: [rest, 1, rest],
      extrapolate: 'clamp',
    });
  const presence = open.interpolate({ inputRange: [0, 1], outputRange: [0, 1], extrapolate: 'clamp' });
  const controls = { opacity: Animated.multiply(presence, fade(120, 0)) };
  return (
    <Animated.View style={[styles.window, { opacity: shown }]}>
      <Animated.View
        style={[styles.backdrop, { opacity: Animated.multiply(presence, fade(window.height / 2, 0.2)) }]}
      />
      <View
        accessibilityLabel={isVideo ? 'Video' : 'Photo'}
        {...touch.handlers}
        style={[StyleSheet.absoluteFill, styles.stage, OWN_TOUCHES]}
      >
        <Animated.View
          style={[
            styles.frame,
            frame,
            {
              transform: [
                { translateX: from(start.dx, 0) },
                { translateY: Animated.add(from(start.dy, 0), touch.drag) },
                { scale: Animated.multiply(from(start.scale, 1), touch.zoom) },
                { translateX: touch.panX },
                { translateY: touch.panY },
              ],
            },
          ]}
        >
          <ViewerMedia
            post={post}
            video={video}
            muted={muted}
            startAt={startAt}
            onProgress={(fraction, seconds, duration) => {
              video.onProgress(fraction, seconds, duration);
              tracker?.progress(id, fraction, seconds, duration);
            }}
            onDone={() => tracker?.done(id)}
          />
        </Animated.View>
      </View>
      {hearts.layer}
      {isVideo && centre.view}
      <Animated.View style={[styles.close, { top: insets.top + 8 }, controls]}>
        <IconButton
          icon="close"
          label="Close"
          givesWay
          size={38}
          iconSize={20}
          strokeWidth={2.2}
          reach={12}
          color="#ffffff"
          ground="rgba(0,0,0,0.45)"
          onPress={() => void close()}
        />
      </Animated.View>
      <Animated.View style={[styles.bar, { bottom: insets.bottom + 14 }, controls]}>
        <LinearGradient {...SHADE} style={[styles.shade, { bottom: -insets.bottom - 14 }]} />
        <View style={styles.author}>
          <Text numberOfLines={1} style={styles.name}>
            {nameOf(post)}
          </Text>
          <Text style={styles.views}>{fmtCount(actions.views)}</Text>
          <Touchable
            label={actions.liked ? 'Unlike' : 'Like'}
            reach={10}
            onPress={() => actions.like(!actions.liked)}
          >
            <HeartGradient size={24} filled={actions.liked} color="#ffffff" strokeWidth={1.9} />
          </Touchable>
        </View>
        {isVideo && (
          <VideoBar
            post={post}
            video={video}
            startAt={startAt}
            onToggle={toggle}
            sound={{ muted, onMute: () => setMuted(!muted) }}
          />
        )}
      </Animated.View>
    </Animated.View>
  );
}

/** What was just pressed, for a moment in the middle of the video. */
function useCentreIcon() {
  const [name, setName] = useState<'play' | 'pause'>('pause');
  const shown = useAnimatedValue(0);
  const scale = shown.interpolate({ inputRange: [0, 1], outputRange: [0.6, 1] });
  return {
    pop(next: 'play' | 'pause') {
      setName(next);
      shown.stopAnimation();
      shown.setValue(0);
      Animated.sequence([
        Animated.spring(shown, { toValue: 1, speed: 26, bounciness: 10, useNativeDriver: NATIVE }),
        Animated.timing(shown, { toValue: 0, delay: 260, duration: 380, useNativeDriver: NATIVE }),
      ]).start();
    },
    view: (
      <View style={styles.middle}>
        <Animated.View style={[styles.centre, { opacity: shown, transform: [{ scale }] }]}>
          <Icon name={name} size={34} color="#ffffff" fill="#ffffff" />
        </Animated.View>
      </View>
    ),
  };
}

const styles = StyleSheet.create({
  window: { flex: 1, overflow: 'hidden' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: '#0c0c0e' },
  stage: { alignItems: 'center', justifyContent: 'center' },
  // Touches count on the whole window, not on what is drawn.
  frame: { pointerEvents: 'none', flexShrink: 0 },
  middle: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  centre: {
    width: 76,
    height: 76,
    borderRadius: 38,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  close: { position: 'absolute', right: 12 },
  bar: { position: 'absolute', left: 14, right: 14 },
  shade: { position: 'absolute', top: -70, left: -14, right: -14, pointerEvents: 'none' },
  author: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flex: 1, color: '#ffffff', fontSize: 14, fontWeight: '700' },
  views: {
    color: '#ffffff',
    fontSize: 13,
    borderRadius: 10,
    overflow: 'hidden',
    paddingHorizontal: 8,
    paddingVertical: 3,
    backgroundColor: 'rgba(0,0,0,0.38)',
  },
});
