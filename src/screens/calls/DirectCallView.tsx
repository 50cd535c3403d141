import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AimShield } from '#/components/aim';
import { Icon, type IconName } from '#/components/icons/Icon';
import { Avatar } from '#/components/person/Avatar';
import type { DirectCall } from '#/lib/calls/call';
import { clockOf } from '#/lib/calls/clock';
import type { DirectMedia, DirectView } from '#/lib/calls/directMedia';
import { VideoView } from '#/lib/calls/media';
import { fromLeft } from '#/lib/fromLeft';
import { useNewLook } from '#/lib/newLooks';
import { useStore } from '#/lib/store';
import { wholeDots } from '#/platform/clip';
import { focusIfLost } from '#/platform/focus';
import { useFrameSize } from '#/platform/window';
import { CallAnswers, CallControl, CallControls, RED } from './CallControl';

/** The id of the title, by which screen readers name the call wherever the title stands. */
const TITLE = 'call-title';

interface Props {
  call: DirectCall;
  media: DirectMedia;
  onHangup: () => void;
  onAccept: () => void;
}

/** A lower phone has no room for the other person's face below the user's own picture. */
const SHORT = 680;
/** A phone that is held sideways in a browser is lower than this. */
const LOW = 480;

export function DirectCallView({ call, media, onHangup, onAccept }: Props) {
  const insets = useSafeAreaInsets();
  const { height } = useFrameSize();
  const [isShort, isLow] = [height < SHORT, height < LOW];
  const view = useStore(media.view);
  const { phase } = call;
  const peer = useNewLook(call.peer);
  const name = peer.name || peer.username || '';
  const firstName = name.trim().split(/\s+/, 1)[0] || 'They';
  const isSeen = view.remoteStream !== null && view.remoteVideo && !view.peerCameraOff;
  const showsSelf = phase === 'connected' && view.cameraOn && view.localVideo;
  const title = useRef<Text>(null);
  // The button that accepted is gone, and the focus with it.
  useEffect(() => {
    if (phase !== 'incoming') focusIfLost(title.current);
  }, [phase, isSeen]);
  const accept = () => {
    media.answer();
    onAccept();
  };
  const peerMuted = view.peerMuted && <Pill icon="mic-off">{fromLeft(`${firstName} muted`)}</Pill>;
  return (
    <>
      {isSeen && (
        <>
          <VideoView
            stream={view.remoteStream}
            mirror={view.remoteMirror}
            style={[StyleSheet.absoluteFill, styles.behind]}
          />
          <LinearGradient
            colors={['rgba(0,0,0,0.45)', 'rgba(0,0,0,0.1)', 'rgba(0,0,0,0.75)']}
            locations={[0, 0.4, 1]}
            style={StyleSheet.absoluteFill}
          />
        </>
      )}
      <View style={[styles.page, { paddingTop: insets.top }]}>
        {isSeen ? (
          <View style={styles.overPicture}>
            <Status {...{ call, media, view }} />
            <Text
              ref={title}
              id={TITLE}
              accessibilityRole="header"
              style={styles.smallName}
              numberOfLines={2}
            >
              {name}
            </Text>
            {peerMuted}
          </View>
        ) : (
          <ScrollView
            showsVerticalScrollIndicator={false}
            contentContainerStyle={[
              styles.person,
              showsSelf && (isShort ? styles.leftOfSelf : styles.belowSelf),
              isLow && styles.low,
              isLow && showsSelf && styles.besideSelf,
            ]}
          >
            <Status {...{ call, media, view }} />
            <Avatar name={name} size={isLow ? 72 : 132} style={isLow ? styles.closer : styles.avatar} />
            <Text
              ref={title}
              id={TITLE}
              accessibilityRole="header"
              style={[styles.name, isLow && styles.closer, wholeDots]}
              numberOfLines={2}
            >
              {name}
            </Text>
            {!!peer.username && <Text style={styles.username}>{`@${peer.username}`}</Text>}
            <View style={[styles.pills, showsSelf && isShort && styles.fromLeft]}>
              {view.peerCameraOff && <Pill icon="video">{fromLeft(`${firstName}’s camera off`)}</Pill>}
              {peerMuted}
              {phase === 'connected' && view.muted && <Pill>You’re muted</Pill>}
            </View>
          </ScrollView>
        )}
        {phase === 'incoming' ? (
          <CallAnswers accept="Accept" answering={view.answering} onAccept={accept} onDecline={onHangup} />
        ) : (
          <Controls {...{ phase, role: call.role, media, view, onHangup }} />
        )}
      </View>
      {showsSelf && (
        <View style={[styles.self, { top: insets.top + 12 }]}>
          <VideoView stream={view.localStream} mirror={view.front} onTop style={StyleSheet.absoluteFill} />
          {view.muted && (
            <View style={styles.badge}>
              <Icon name="mic-off" size={14} color="#ffffff" />
            </View>
          )}
        </View>
      )}
    </>
  );
}

function Status({ call, media, view }: { call: DirectCall; media: DirectMedia; view: DirectView }) {
  const seconds = useStore(media.seconds);
  const text =
    view.error ||
    (call.phase === 'incoming' &&
      !view.answering &&
      (call.video ? 'Incoming video call' : 'Incoming call')) ||
    (call.phase === 'ringing' && 'Ringing…') ||
    (view.connected ? clockOf(seconds) : 'Connecting…');
  return (
    <Text style={[styles.status, view.connected && styles.clock, !!view.error && styles.error]}>{text}</Text>
  );
}

function Controls({
  phase,
  role,
  media,
  view,
  onHangup,
}: Pick<Props, 'media' | 'onHangup'> & Pick<DirectCall, 'phase' | 'role'> & { view: DirectView }) {
  const { muted, speakerOn, cameraOn, localVideo } = view;
  return (
    <CallControls>
      <CallControl
        icon={muted ? 'mic-off' : 'mic'}
        label={muted ? 'Unmute' : 'Mute'}
        highlighted={muted}
        onPress={media.toggleMute}
      />
      <CallControl
        icon="speaker"
        label={speakerOn ? 'Speaker' : 'Phone'}
        highlighted={speakerOn}
        onPress={media.toggleSpeaker}
      />
      {phase === 'connected' && (
        <CallControl
          icon="video"
          label={cameraOn ? 'Camera' : 'Turn on'}
          meaning={cameraOn ? undefined : 'Turn on the camera'}
          highlighted={!cameraOn}
          onPress={() => void media.toggleCamera()}
        />
      )}
      {phase === 'connected' && cameraOn && localVideo && (
        <CallControl icon="repost" label="Flip" onPress={() => void media.flip()} />
      )}
      <CallControl icon="call-end" label="End" color={RED} onPress={onHangup} />
      {/* The other has answered, and one more button moves all: whoever wanted to hang up would turn the camera on. */}
      {role === 'caller' && phase === 'connected' && <AimShield />}
    </CallControls>
  );
}

function Pill({ icon, children }: { icon?: IconName; children: string }) {
  return (
    <View style={styles.pill}>
      {icon && <Icon name={icon} size={15} color="#ffffff" />}
      <Text style={styles.pillText} numberOfLines={1}>
        {children}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  behind: { backgroundColor: '#000000' },
  page: { flex: 1, justifyContent: 'space-between' },
  person: { alignItems: 'center', paddingHorizontal: 24, paddingTop: 96 },
  // The user's own picture has the corner above.
  belowSelf: { paddingTop: 186 },
  low: { paddingTop: 16 },
  closer: { marginTop: 10 },
  besideSelf: { paddingRight: 136 },
  leftOfSelf: { paddingTop: 20, alignItems: 'flex-start' },
  overPicture: { alignItems: 'flex-start', paddingTop: 16, paddingLeft: 20, paddingRight: 140, gap: 4 },
  status: {
    color: 'rgba(255,255,255,0.78)',
    fontSize: 12.5,
    // High enough for the clock, so that nothing moves when it takes the text's place.
    lineHeight: 22,
    fontWeight: '600',
    letterSpacing: 2,
    textTransform: 'uppercase',
    textAlign: 'center',
  },
  clock: { fontSize: 18, letterSpacing: 0, textTransform: 'none', fontVariant: ['tabular-nums'] },
  error: { color: '#ff6b61' },
  avatar: { marginTop: 26 },
  name: { marginTop: 20, color: '#ffffff', fontSize: 30, fontWeight: '800', textAlign: 'center' },
  smallName: { color: '#ffffff', fontSize: 22, fontWeight: '700' },
  username: { marginTop: 4, color: 'rgba(255,255,255,0.65)', fontSize: 15 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 8, marginTop: 18 },
  fromLeft: { justifyContent: 'flex-start' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 12,
    height: 32,
    borderRadius: 16,
    backgroundColor: 'rgba(255,255,255,0.16)',
  },
  pillText: { color: '#ffffff', fontSize: 13.5, fontWeight: '600' },
  self: {
    position: 'absolute',
    right: 16,
    width: 108,
    height: 156,
    borderRadius: 18,
    overflow: 'hidden',
    backgroundColor: '#000000',
  },
  badge: {
    position: 'absolute',
    left: 8,
    bottom: 8,
    width: 26,
    height: 26,
    borderRadius: 13,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
});
