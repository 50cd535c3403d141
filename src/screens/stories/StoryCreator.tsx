import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconButton } from '#/components/IconButton';
import { Icon, type IconName } from '#/components/icons/Icon';
import { Fade } from '#/components/motion/Fade';
import { DoubleTapShield } from '#/components/overlay/DoubleTapShield';
import { useOutOfSight } from '#/components/page/inSight';
import { outOfReach } from '#/components/page/outOfReach';
import { useOwnFocus } from '#/components/page/useOwnFocus';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { StoryShareCard } from '#/contract/overlays';
import { accountInForce } from '#/lib/accountInForce';
import { Alert } from '#/lib/appAlert';
import { useBack } from '#/lib/backLayers';
import { errorText } from '#/lib/errorText';
import { lostStory, pickStoryFromGallery, recordStory, type PickedAsset } from '#/lib/pictures/pickImage';
import { dropBegun, keepBegun, takeUpBegun } from '#/lib/posting/begun';
import { storyPosting, type StoryEditorResult } from '#/lib/posting/storyPosting';
import { useStore } from '#/lib/store';
import { STORY_VOICE_MAX_SECONDS, storyMediaLimitError } from '#/lib/stories/mediaLimits';
import { stopActivePlayback } from '#/lib/voice/audio';
import { isRecording } from '#/lib/voice/take';
import { useTake } from '#/lib/voice/useTake';
import { focusWithin } from '#/platform/focus';
import { dropTake } from '#/platform/recorder';
import { BrandDisc } from './editor/controls';
import type { EditorAsset } from './editor/editorAsset';
import { isCovering, RecordingCover } from './editor/RecordingCover';
import { StoryEditor } from './editor/StoryEditor';
import { STORY_TAKE, takeVoice } from './editor/useVoiceNotes';

interface Props {
  open: boolean;
  /** A post to put into the story. */
  shareCard: StoryShareCard | null;
  token: string;
  onClose: () => void;
  /** The story is handed to `lib/posting/storyPosting`; home shows how far it is. */
  onPostingStart: () => void;
}

const VOICE_STORY = {
  ...STORY_TAKE,
  longest: STORY_VOICE_MAX_SECONDS,
  texts: { notStarted: 'Microphone unavailable' },
};

/** From a photo, a video, a voice or somebody's post to a story. Every opening starts afresh. */
export function StoryCreator({ open, ...rest }: Props) {
  return open ? <Creator {...rest} /> : null;
}

function Creator({ shareCard, token, onClose, onPostingStart }: Omit<Props, 'open'>) {
  const [asset, setAsset] = useState<EditorAsset | null>(() => shareCard && sharedPost(shareCard));
  const page = useOwnFocus(true);
  // The pressed button is gone, and so is the editor after a step back: the page takes the focus.
  useEffect(() => focusWithin(page.current), [page, asset]);
  const [owner] = useState(() => accountInForce.get() ?? '');
  const dropMade = () => dropBegun('Story', owner);
  useEffect(() => () => dropBegun('Story', owner), [owner]);

  function post(story: StoryEditorResult) {
    dropMade();
    if (!token) {
      onClose();
      Alert.alert('Story not posted', 'Log in or create an account to post a story.');
      return;
    }
    onPostingStart();
    onClose();
    storyPosting.start({ token, story });
  }

  return (
    <View ref={page} tabIndex={-1} style={StyleSheet.absoluteFill}>
      {asset ? (
        <StoryEditor
          asset={asset}
          onCancel={() => {
            dropMade();
            if (shareCard) onClose();
            else setAsset(null);
          }}
          onPost={post}
          onLeftApp={({ background, ...made }) => keepBegun('Story', owner, { ...asset, background, made })}
        />
      ) : (
        <Chooser owner={owner} onPick={setAsset} onClose={onClose} />
      )}
      {/* It comes up by itself: the second of two taps on "Story" would close it. */}
      {asset?.made && <DoubleTapShield />}
    </View>
  );
}

interface ChooserProps {
  owner: string;
  onPick: (asset: EditorAsset) => void;
  onClose: () => void;
}

function Chooser({ owner, onPick, onClose }: ChooserProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const [error, setError] = useState('');
  const engine = useTake(VOICE_STORY);
  const recording = useStore(engine.state, isRecording);
  const message = useStore(engine.state, (now) => now.message) || error;
  const isHere = useRef(false);
  // Nothing is being chosen or recorded yet.
  const isFree = useRef(true);
  useEffect(() => {
    isHere.current = true;
    return () => void (isHere.current = false);
  }, []);
  useBack(true, () => (recording ? engine.discard() : onClose()));

  function begin({ uri, type, mimeType, fileSize, duration, width, height }: PickedAsset) {
    const kind = type === 'video' || mimeType?.includes('video') ? 'video' : 'image';
    // The picker couldn't read it: the canvas would stay black, for everybody.
    if (kind === 'image' && !width) setError('That photo can’t be shown — try another one');
    else if (fits(kind, { fileSize, durationMs: duration }))
      onPick({ uri, kind, type, mimeType, width, height });
  }

  const takeUp = useEffectEvent((left: EditorAsset) => {
    if (!isHere.current || !isFree.current) return false;
    const overlays = left.made?.overlays.filter((layer) => layer.type !== 'voice' || layer.uri) ?? [];
    // Without its photo or video nothing is left to be seen of it.
    if (left.made && (left.kind === 'audio' || left.uri))
      onPick({ ...left, made: { ...left.made, overlays } });
    return true;
  });
  const takeLost = useEffectEvent((picked: PickedAsset) => {
    if (isHere.current && isFree.current) begin(picked);
  });
  useEffect(() => {
    const look = async () => {
      const picked = await lostStory().catch(() => null);
      if (picked) takeLost(picked);
      else await takeUpBegun<EditorAsset>('Story', owner, (left) => takeUp(left));
    };
    look().catch(() => undefined);
  }, [owner]);

  async function choose(pick: () => Promise<PickedAsset | null>, failure: string) {
    isFree.current = false;
    setError('');
    engine.say('');
    try {
      const picked = await pick();
      if (picked && isHere.current) begin(picked);
    } catch (thrown) {
      setError(errorText(thrown, failure));
    }
  }

  const fromGallery = () => void choose(pickStoryFromGallery, 'Could not open your library');
  const fromCamera = (video: boolean) => void choose(() => recordStory(video), 'Camera unavailable');

  function record() {
    isFree.current = false;
    setError('');
    stopActivePlayback();
    void engine.start();
  }

  async function keepVoice() {
    const voice = await takeVoice(engine);
    if (!voice) return;
    if (isHere.current && fits('audio', voice))
      onPick({
        kind: 'audio',
        background: 'sunset',
        voiceUri: voice.uri,
        voiceDurationMs: voice.durationMs,
      });
    else dropTake({ uri: voice.uri, mimeType: '' });
  }
  useOutOfSight(() => {
    if (engine.state.get().phase === 'recording') void keepVoice();
  });
  const isFull = useStore(engine.state, ({ phase }) => phase === 'take');
  const keepFull = useEffectEvent(() => void keepVoice());
  useEffect(() => {
    if (isFull) keepFull();
  }, [isFull]);

  const covered = useStore(engine.state, isCovering);
  return (
    <View style={[styles.page, { backgroundColor: theme.bg, paddingTop: insets.top }]}>
      <Fade shown={!covered} style={styles.fill}>
        <View style={styles.fill} {...outOfReach(covered)}>
          <View style={styles.header}>
            <IconButton icon="close" label="Close" givesWay onPress={onClose} />
            <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
              New story
            </Text>
            <View style={styles.side} />
          </View>
          <View style={styles.options}>
            <TopOption icon="image" label="Library" onPress={fromGallery} />
            <TopOption icon="camera" label="Camera" onPress={() => fromCamera(false)} />
            <TopOption icon="video" label="Video" onPress={() => fromCamera(true)} />
            <TopOption icon="mic" label="Voice" onPress={record} />
          </View>
          <Touchable
            once
            pressedOpacity={0.8}
            onPress={fromGallery}
            style={[styles.card, { backgroundColor: theme.card, marginBottom: insets.bottom + 16 }]}
          >
            <BrandDisc size={76}>
              <Icon name="image" size={34} color="#fff" />
            </BrandDisc>
            <Text style={[styles.open, { color: theme.text }]}>Open your photos</Text>
            <Text style={[styles.hint, { color: theme.text2 }]}>
              Pick a photo or video, or use one of the options above.
            </Text>
            {message !== '' && (
              <Text accessibilityLiveRegion="polite" style={[styles.error, { color: theme.notify }]}>
                {message}
              </Text>
            )}
          </Touchable>
        </View>
      </Fade>
      <RecordingCover
        engine={engine}
        line="Recording a voice story…"
        keep="Next"
        dim={0.95}
        onKeep={() => void keepVoice()}
      />
    </View>
  );
}

function TopOption({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Touchable once onPress={onPress} style={[styles.option, { backgroundColor: theme.fill }]}>
      <Icon name={icon} size={26} color={theme.text} />
      <Text style={[styles.optionText, { color: theme.text }]}>{label}</Text>
    </Touchable>
  );
}

/** Whether the file fits into a story. Tells the user when it doesn't. */
function fits(kind: EditorAsset['kind'], measures: { fileSize?: number; durationMs?: number }): boolean {
  const reason = storyMediaLimitError(kind, measures);
  if (reason) Alert.alert("That won't fit in a story", reason);
  return !reason;
}

function sharedPost(card: StoryShareCard): EditorAsset {
  const refMediaId = card.media_id || (card.kind === 'voice' ? card.audio_id : '');
  return { kind: 'audio', background: 'sunset', shareCard: card, refMediaId };
}

const styles = StyleSheet.create({
  page: StyleSheet.absoluteFill,
  fill: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', height: 52, paddingHorizontal: 8 },
  side: { width: 44 },
  title: { flex: 1, fontSize: 17, fontWeight: '700', textAlign: 'center' },
  options: { flexDirection: 'row', gap: 10, paddingHorizontal: 16, paddingVertical: 12 },
  option: {
    flex: 1,
    aspectRatio: 1,
    gap: 8,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
  },
  optionText: { fontSize: 13, fontWeight: '600' },
  card: {
    flex: 1,
    marginHorizontal: 16,
    paddingHorizontal: 24,
    gap: 8,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
  },
  open: { marginTop: 10, fontSize: 18, fontWeight: '700' },
  hint: { maxWidth: 250, fontSize: 14, lineHeight: 19, textAlign: 'center' },
  error: { marginTop: 8, fontSize: 14, fontWeight: '600', textAlign: 'center' },
});
