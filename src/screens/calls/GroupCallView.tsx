import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Avatar } from '#/components/person/Avatar';
import type { SessionUser } from '#/contract/auth';
import type { GroupCall } from '#/lib/calls/call';
import { clockOf } from '#/lib/calls/clock';
import type { GroupMedia, GroupView } from '#/lib/calls/groupMedia';
import { hasWebRTC } from '#/lib/calls/media';
import { fromLeft } from '#/lib/fromLeft';
import { useStore } from '#/lib/store';
import { focusIfLost } from '#/platform/focus';
import { useFrameSize } from '#/platform/window';
import { CallAnswers, CallControl, CallControls, RED } from './CallControl';
import { CallTiles } from './CallTiles';
import { MemberSheet } from './MemberSheet';

interface Props {
  call: GroupCall;
  media: GroupMedia;
  me: SessionUser;
  onEnd: () => void;
  onAccept: () => void;
}

export function GroupCallView({ call, media, me, onEnd, onAccept }: Props) {
  const insets = useSafeAreaInsets();
  const view = useStore(media.view);
  const [chosen, setChosen] = useState<string | null>(null);
  const member = view.tiles.find(({ user_id }) => user_id === chosen);
  // Whoever comes back later isn't asked about again.
  if (chosen && !member) setChosen(null);
  const isOffered = call.phase === 'incoming';
  const title = useRef<Text>(null);
  // The button that joined is gone, and the focus with it.
  useEffect(() => {
    if (!isOffered) focusIfLost(title.current);
  }, [isOffered]);
  const join = () => {
    media.answer();
    onAccept();
  };
  return (
    <View style={[styles.page, { paddingTop: insets.top + 14 }]}>
      <Text ref={title} accessibilityRole="header" style={styles.name} numberOfLines={1}>
        {call.name}
      </Text>
      <Status {...{ call, media, view }} />
      <View style={styles.body}>
        {!hasWebRTC && <Text style={styles.title}>Calls need a new build</Text>}
        {hasWebRTC && isOffered && <Inviter call={call} />}
        {hasWebRTC && !isOffered && (
          <CallTiles
            me={me}
            view={view}
            video={call.video}
            onManage={call.is_admin ? setChosen : undefined}
          />
        )}
      </View>
      {isOffered ? (
        <CallAnswers accept="Join" answering={view.answering} onAccept={join} onDecline={onEnd} />
      ) : (
        <Controls {...{ media, view, onEnd }} video={call.video} />
      )}
      <MemberSheet member={member} media={media} onClose={() => setChosen(null)} />
    </View>
  );
}

function Status({ call, media, view }: { call: GroupCall; media: GroupMedia; view: GroupView }) {
  const seconds = useStore(media.seconds);
  const text =
    call.phase === 'incoming'
      ? fromLeft(`${call.from?.name || 'Someone'} is calling the group`)
      : `${view.tiles.length + 1} in the call · ${clockOf(seconds)}`;
  return <Text style={[styles.status, !!view.error && styles.error]}>{view.error || text}</Text>;
}

/** Held sideways in a browser. */
const LOW = 480;

function Inviter({ call: { from, video } }: { call: GroupCall }) {
  const isLow = useFrameSize().height < LOW;
  return (
    <View style={[styles.inviter, isLow && styles.closer]}>
      <Avatar
        name={from?.name}
        avatarKind={from?.avatar_kind}
        avatarRef={from?.avatar_ref}
        ring={from?.ring}
        size={isLow ? 64 : 120}
      />
      <Text style={styles.title}>{video ? 'Group video call' : 'Group voice call'}</Text>
    </View>
  );
}

function Controls({
  media,
  view,
  video,
  onEnd,
}: Pick<Props, 'media' | 'onEnd'> & { view: GroupView; video: boolean }) {
  const { muted, mutedByAdmin, speakerOn, cameraOn, front } = view;
  const muteLabel = muted ? 'Unmute' : 'Mute';
  return (
    <CallControls>
      <CallControl
        icon={muted ? 'mic-off' : 'mic'}
        label={mutedByAdmin ? 'Muted by admin' : muteLabel}
        highlighted={muted}
        disabled={mutedByAdmin}
        onPress={media.toggleMute}
      />
      <CallControl
        icon="speaker"
        label={speakerOn ? 'Speaker' : 'Phone'}
        highlighted={speakerOn}
        onPress={media.toggleSpeaker}
      />
      {video && (
        <CallControl
          icon="video"
          label={cameraOn ? 'Camera' : 'Turn on'}
          meaning={cameraOn ? undefined : 'Turn on the camera'}
          highlighted={!cameraOn}
          onPress={media.toggleCamera}
        />
      )}
      {video && cameraOn && (
        <CallControl
          icon="repost"
          label={front ? 'Back cam' : 'Front cam'}
          onPress={() => void media.flip()}
        />
      )}
      <CallControl icon="call-end" label="Leave" color={RED} onPress={onEnd} />
    </CallControls>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  name: {
    paddingHorizontal: 24,
    color: '#ffffff',
    fontSize: 22,
    fontWeight: '800',
    textAlign: 'center',
  },
  status: {
    marginTop: 4,
    paddingHorizontal: 24,
    color: 'rgba(255,255,255,0.7)',
    fontSize: 14,
    textAlign: 'center',
    fontVariant: ['tabular-nums'],
  },
  error: { color: '#ff6b61' },
  body: { flex: 1, marginVertical: 18, justifyContent: 'center' },
  inviter: { alignItems: 'center', gap: 22 },
  closer: { gap: 10 },
  title: { color: '#ffffff', fontSize: 19, fontWeight: '700', textAlign: 'center' },
});
