import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, Animated, Easing, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MomentPicture } from '#/components/canvas/MomentPicture';
import { IconButton } from '#/components/IconButton';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { AppModal } from '#/components/overlay/AppModal';
import { useSlideDepth } from '#/components/page/depth';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { PostAnalytics } from '#/contract/analytics';
import type { MomentPost } from '#/contract/moments';
import { BRAND_B } from '#/lib/brand';
import { errorText } from '#/lib/errorText';
import { activity, onActivity } from '#/platform/appState';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { social } from '#/social';
import { fmtDuration, postedText } from './formats';
import { Muted } from './kit';
import { Audience, Engagement, Overview, Reach } from './tabs';

/** A Moment's small picture is drawn as its author made it. */
type Post = { id: string } & Partial<Pick<MomentPost, 'aspect' | 'edit'>>;

interface Props {
  /** The post whose figures show; null keeps them closed. */
  post: Post | null;
  kind: 'voice' | 'moment';
  token: string;
  onClose: () => void;
}

const TABS = [
  ['overview', 'Overview', Overview],
  ['reach', 'Reach', Reach],
  ['engagement', 'Engagement', Engagement],
  ['audience', 'Audience', Audience],
] as const;
type Tab = (typeof TABS)[number][0];

const THUMB = 52;
const EVERY_MS = 3000;
const GONE_MS = 320;

/** How a post is doing, for its author, kept fresh while it is looked at. */
export function AnalyticsScreen({ post, ...rest }: Props) {
  return post && <OpenAnalytics key={post.id} post={post} {...rest} />;
}

type OpenProps = Omit<Props, 'post'> & { post: Post };

function OpenAnalytics({ post, kind, token, onClose }: OpenProps) {
  const frame = useFrameSize();
  const away = useAnimatedValue(1);
  const isClosing = useRef(false);
  useSlideDepth(true);
  useEffect(() => {
    const slide = { toValue: 0, duration: 240, easing: Easing.out(Easing.cubic), useNativeDriver: NATIVE };
    Animated.timing(away, slide).start();
  }, [away]);

  function close() {
    if (isClosing.current) return;
    isClosing.current = true;
    let isTold = false;
    const gone = () => {
      if (!isTold) onClose();
      isTold = true;
    };
    const slide = { toValue: 1, duration: 200, easing: Easing.in(Easing.cubic), useNativeDriver: NATIVE };
    Animated.timing(away, slide).start(({ finished }) => finished && gone());
    setTimeout(gone, GONE_MS);
  }
  const translateX = away.interpolate({ inputRange: [0, 1], outputRange: [0, frame.width] });
  return (
    <AppModal visible transparent hides statusBarTranslucent onRequestClose={close}>
      <Animated.View style={[styles.fill, { transform: [{ translateX }] }]}>
        <Page post={post} kind={kind} token={token} onClose={close} />
      </Animated.View>
    </AppModal>
  );
}

function Page({ post, kind, token, onClose }: OpenProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { record, error, pulse } = useLive(post.id, kind, token);
  const [tab, setTab] = useState<Tab>('overview');
  const Shown = TABS.find(([id]) => id === tab)?.[2] ?? Overview;
  return (
    <View style={[styles.fill, { backgroundColor: theme.bg, paddingTop: insets.top + 6 }]}>
      <View style={styles.header}>
        <IconButton
          icon="chevron-left"
          label="Back"
          givesWay
          size={40}
          iconSize={26}
          reach={6}
          onPress={onClose}
        />
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          Post analytics
        </Text>
        <LiveMark pulse={pulse} />
      </View>
      {record && <PostRow record={record} post={post} />}
      <View accessibilityRole="tablist" style={[styles.tabs, { borderColor: theme.hairline }]}>
        {TABS.map(([id, label]) => (
          <Touchable
            key={id}
            accessibilityRole="tab"
            aria-selected={id === tab}
            onPress={() => setTab(id)}
            style={styles.tab}
          >
            <Text
              style={[
                styles.tabText,
                { color: id === tab ? theme.text : theme.text2 },
                id === tab && styles.bold,
              ]}
            >
              {label}
            </Text>
            <View style={[styles.underline, id === tab && { backgroundColor: BRAND_B }]} />
          </Touchable>
        ))}
      </View>
      {record ? (
        <ScrollView key={tab} contentContainerStyle={[styles.body, { paddingBottom: insets.bottom + 32 }]}>
          <Shown d={record} />
          {record.notes?.map((note) => (
            <Muted key={note}>{note}</Muted>
          ))}
          <Muted>
            {`Updated ${new Date(record.generated_at * 1000).toLocaleTimeString()} · refreshes every 3 seconds`}
          </Muted>
        </ScrollView>
      ) : (
        <View style={styles.waiting}>
          {error ? (
            <Text style={[styles.error, { color: theme.text2 }]}>{error}</Text>
          ) : (
            <ActivityIndicator accessibilityLabel="Loading" color={theme.text2} />
          )}
        </View>
      )}
    </View>
  );
}

/** Loads the figures again some time after each answer, but never while the app is in the background. */
function useLive(postId: string, kind: Props['kind'], token: string) {
  const [record, setRecord] = useState<PostAnalytics | null>(null);
  const [error, setError] = useState('');
  const pulse = useAnimatedValue(0);
  const beat = useEffectEvent(() => {
    pulse.setValue(1);
    Animated.timing(pulse, { toValue: 0, duration: 900, useNativeDriver: NATIVE }).start();
  });
  useEffect(() => {
    let wanted = true;
    let isAsking = false;
    let timer: ReturnType<typeof setTimeout>;
    const ask = kind === 'voice' ? social.postAnalytics : social.visualAnalytics;
    async function load() {
      if (isAsking || activity() === 'background') return;
      isAsking = true;
      try {
        const reply = await ask(token, postId);
        if (wanted) {
          setRecord(reply);
          setError('');
          beat();
        }
      } catch (failure) {
        if (wanted) setError(errorText(failure, 'Could not load analytics'));
      }
      isAsking = false;
      if (wanted) timer = setTimeout(() => void load(), EVERY_MS);
    }
    void load();
    const stop = onActivity((now) => {
      clearTimeout(timer);
      if (now !== 'background') void load();
    });
    return () => {
      wanted = false;
      clearTimeout(timer);
      stop();
    };
  }, [postId, kind, token]);
  return { record, error, pulse };
}

function LiveMark({ pulse }: { pulse: Animated.Value }) {
  const theme = useTheme();
  const ring = {
    opacity: pulse.interpolate({ inputRange: [0, 1], outputRange: [0, 0.45] }),
    transform: [{ scale: pulse.interpolate({ inputRange: [0, 1], outputRange: [1.4, 0.6] }) }],
  };
  return (
    <View style={styles.live}>
      <View style={styles.liveDot}>
        <Animated.View style={[styles.ring, ring]} />
        <View style={styles.dot} />
      </View>
      <Text style={[styles.liveText, { color: theme.text2 }]}>Live</Text>
    </View>
  );
}

function PostRow({ record, post }: { record: PostAnalytics; post: Post }) {
  const theme = useTheme();
  const { kind, media_kind, media_id, poster_id, caption, created_at, duration_s } = record;
  const picture = media_kind === 'image' ? media_id : poster_id;
  const name = kind === 'voice' ? 'Voice post' : media_kind === 'video' ? 'Video' : 'Photo';
  return (
    <View style={styles.post}>
      <View style={[styles.thumb, { backgroundColor: theme.fill }]}>
        {picture ? (
          <MomentPicture
            moment={{
              media_kind: media_kind === 'image' ? 'image' : 'video',
              media_id,
              poster_id,
              aspect: post.aspect,
              edit: post.edit ?? null,
            }}
            width={THUMB}
            height={THUMB}
          />
        ) : (
          <Icon name={kind === 'voice' ? 'waveform' : 'video'} size={22} color={theme.text2} />
        )}
      </View>
      <View style={styles.fill}>
        <Text numberOfLines={1} style={[styles.caption, { color: theme.text }]}>
          {caption || name}
        </Text>
        <Text style={[styles.posted, { color: theme.text2 }]}>
          {`Posted ${postedText(created_at)}${duration_s ? ` · ${fmtDuration(duration_s)} long` : ''}`}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: 10, paddingBottom: 8 },
  title: { flex: 1, fontSize: 18, fontWeight: '700' },
  live: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingRight: 8 },
  liveDot: { width: 16, height: 16, alignItems: 'center', justifyContent: 'center' },
  ring: { position: 'absolute', width: 16, height: 16, borderRadius: 8, backgroundColor: '#2ecc71' },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: '#2ecc71' },
  liveText: { fontSize: 12.5, fontWeight: '600' },
  post: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16, paddingBottom: 10 },
  thumb: {
    width: THUMB,
    height: THUMB,
    borderRadius: 10,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  caption: { fontSize: 15, fontWeight: '600' },
  posted: { fontSize: 12.5, marginTop: 3 },
  tabs: { flexDirection: 'row', borderBottomWidth: StyleSheet.hairlineWidth },
  tab: { flex: 1, alignItems: 'center', paddingTop: 10 },
  tabText: { fontSize: 13.5, fontWeight: '500' },
  bold: { fontWeight: '700' },
  underline: { width: 26, height: 3, borderRadius: 1.5, marginTop: 8 },
  body: { padding: 16 },
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 32 },
  error: { fontSize: 14.5, lineHeight: 21, textAlign: 'center' },
});
