/*
 * Draws a shared post as a card of fixed width: who posted it, then a voice player or framed
 * media, then the caption. Whether live is given decides between two modes. Without it the card is
 * a still picture that takes no presses; with it the whole card is a button, a voice is set to
 * start by itself and a video plays. The bodies read paused from live, and useStoryVoice holds the
 * state that the play button, the bars and the time left all show.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View, type TextStyle, type ViewStyle } from 'react-native';
import type { MomentShareCard, ShareLayer, VoiceShareCard } from '#/contract/overlays';
import { BRAND_LINE } from '#/lib/brand';
import { fmtMs } from '#/lib/voice/audio';
import { mediaUrl } from '#/media';
import { Icon } from '../icons/Icon';
import { FastImage } from '../media/FastImage';
import { StoryVideo } from '../media/StoryVideo';
import { Avatar } from '../person/Avatar';
import { VoiceBars } from '../voice/VoiceBars';
import { EditedFrame } from './EditedFrame';
import { useMomentAspect } from './momentAspect';
import { useStoryVoice } from './useStoryVoice';
import { PlayButton } from './VoicePill';

/** How the card behaves where it can be played and pressed; elsewhere it is only a picture. */
export interface LiveCard {
  /**
   * Handed on to the voice or the video inside; the card itself can still be pressed.
   */
  paused: boolean;
  onMenu: (layer: ShareLayer) => void;
  /** True while the card is pressed for long. */
  onHold?: (held: boolean) => void;
}

interface Props {
  layer: ShareLayer;
  live?: LiveCard;
}

/**
 * In units of the canvas, which is 400 wide: before its own scale a card takes 262 / 400, about
 * two thirds.
 */
const WIDTH = 262;
/**
 * A press that lasts this long becomes a hold, and onMenu isn't called when it ends.
 */
const HOLD_MS = 200;

/** A voice post or a Moment that somebody put into their story. */
export function ShareCard({ layer, live }: Props) {
  const isMoment = layer.kind === 'moment';
  const content = (
    <>
      {!isMoment && <VoiceGlow />}
      <Header card={layer} />
      {isMoment ? <MomentBody card={layer} live={live} /> : <VoiceBody card={layer} live={live} />}
    </>
  );
  // A plain view, so that a still card has no role of a button and no handlers.
  if (!live) return <View style={styles.card}>{content}</View>;
  // onPressOut follows short presses as well, so onHold(false) can come with no true before it.
  // Whoever listens must take that as no change.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Post by @${layer.username}`}
      delayLongPress={HOLD_MS}
      onPress={() => live.onMenu(layer)}
      onLongPress={() => live.onHold?.(true)}
      onPressOut={() => live.onHold?.(false)}
      style={styles.card}
    >
      {content}
    </Pressable>
  );
}

/**
 * It must come first in the card, since what follows is painted over it. The disc reaches 40
 * beyond the right edge and 50 above the top, where the card cuts it off.
 */
function VoiceGlow() {
  return (
    <>
      <LinearGradient
        colors={['rgba(255,122,77,0.30)', 'rgba(255,45,111,0.10)', 'rgba(0,0,0,0)']}
        start={CORNER}
        end={OPPOSITE}
        style={styles.tint}
      />
      <View style={styles.disc} />
    </>
  );
}

/**
 * The ring is a full gradient disc with a smaller one in the card's own colour on top: (32 − 28) /
 * 2 leaves 2 points of it to see. A change of the card's colour has to be made in ringHole too.
 */
function Header({ card }: { card: ShareLayer }) {
  const { username, name, avatar_kind, avatar_ref } = card;
  // A Moment of any kind but video is called a photo.
  const kind = card.kind !== 'moment' ? 'Voice post' : card.media_kind === 'video' ? 'Video' : 'Photo';
  return (
    <View style={styles.header}>
      <LinearGradient colors={BRAND_LINE} start={CORNER} end={OPPOSITE} style={styles.ring}>
        <View style={styles.ringHole}>
          <Avatar size={24} name={name || username} avatarKind={avatar_kind} avatarRef={avatar_ref} />
        </View>
      </LinearGradient>
      <View style={styles.names}>
        <Text allowFontScaling={false} numberOfLines={1} style={styles.username}>
          {username ? `@${username}` : name}
        </Text>
        <Text allowFontScaling={false} numberOfLines={1} style={styles.kind}>
          {kind} on Kivo
        </Text>
      </View>
    </View>
  );
}

/**
 * The sound is named by audio_id, or by media_id where that is empty. With neither, the card looks
 * the same, but its button and bars get no handlers.
 */
function VoiceBody({ card, live }: { card: VoiceShareCard; live?: LiveCard }) {
  const { audio_id, media_id, duration_s, caption } = card;
  const mediaId = audio_id || media_id;
  const seconds = duration_s || 0;
  // Being a hook, it runs for still cards too, where autoPlay is false.
  const voice = useStoryVoice({ mediaId, seconds, autoPlay: !!live, paused: live?.paused });
  const isLive = !!live && !!mediaId;
  // The bars' seed is made of the name and the length, not of the sound. The time left is in
  // seconds and fmtMs takes milliseconds: 2.5 becomes 2500.
  return (
    <>
      <View style={styles.voice}>
        <PlayButton
          size={46}
          iconSize={19}
          playing={voice.playing}
          onPress={isLive ? voice.toggle : undefined}
        />
        <VoiceBars
          seed={`${card.name || card.username || ''}${seconds}`}
          bars={34}
          width={136}
          height={40}
          progress={voice.played}
          playing={voice.playing}
          played="#fff"
          rest="rgba(255,255,255,0.3)"
          onSeek={isLive ? voice.seek : undefined}
        />
        <Text allowFontScaling={false} style={styles.left}>
          {fmtMs(voice.left * 1000)}
        </Text>
      </View>
      <Caption text={caption} lines={3} place={styles.voiceCaption} style={styles.voiceWords} />
    </>
  );
}

/**
 * Chooses between a playing video, a still and an empty frame, and gives the frame its height
 * before any media has come.
 */
function MomentBody({ card, live }: { card: MomentShareCard; live?: LiveCard }) {
  const { post_id, media_kind, media_id, poster_id, edit, caption } = card;
  const isVideo = media_kind === 'video';
  const aspect = useMomentAspect({ ...card, id: post_id });
  // A video's own file is no still, so its poster stands for it, also while StoryVideo has the
  // file to play.
  const poster = mediaUrl(isVideo ? poster_id : media_id);
  let media: ReactNode = null;
  // Only a live card with a video file plays. All else falls to the still, and with no still
  // either, media remains null and the dark frame is left.
  if (live && isVideo && media_id) {
    media = (
      <StoryVideo
        uri={mediaUrl(media_id)}
        poster={poster}
        contentFit="contain"
        loop
        paused={live.paused}
        style={StyleSheet.absoluteFill}
      />
    );
  } else if (poster) {
    media = <FastImage source={{ uri: poster }} resizeMode="contain" style={StyleSheet.absoluteFill} />;
  }
  // Aspect is width over height, so 0.5 makes the frame 262 / 0.5 = 524 high. EditedFrame gets no
  // size here: a cropped or covered Moment stays unseen until the frame is measured. The play sign
  // marks videos on still cards only.
  return (
    <>
      <View style={[styles.frame, { height: WIDTH / aspect }]}>
        <EditedFrame edit={edit}>{media}</EditedFrame>
        {isVideo && !live && (
          <View style={styles.overFrame}>
            <View style={styles.play}>
              <Icon name="play" size={19} color="#fff" />
            </View>
          </View>
        )}
      </View>
      <Caption text={caption} lines={2} place={styles.momentCaption} style={styles.momentWords} />
    </>
  );
}

interface CaptionProps {
  text: string;
  lines: number;
  /** The room around the words. In a browser the next line would show in a padding of their own. */
  place: ViewStyle;
  style: TextStyle;
}

/**
 * An empty caption leaves out the view around it as well, or its padding would still take room.
 */
function Caption({ text, lines, place, style }: CaptionProps) {
  if (!text) return null;
  return (
    <View style={place}>
      <Text allowFontScaling={false} numberOfLines={lines} style={style}>
        {text}
      </Text>
    </View>
  );
}

/**
 * Gradient points are parts of the width and height: from the top left corner to the bottom right
 * one.
 */
const CORNER = { x: 0, y: 0 };
const OPPOSITE = { x: 1, y: 1 };

/**
 * Borders count within the width, so 262 − 2 = 260 is left inside. The frame's margins of −1 bring
 * it back to 262, the width that its height is reckoned from.
 */
const styles = StyleSheet.create({
  card: {
    width: WIDTH,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.12)',
    backgroundColor: '#15161b',
    boxShadow: '0 6px 16px rgba(0,0,0,0.4)',
    overflow: 'hidden',
  },
  tint: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  disc: {
    position: 'absolute',
    right: -40,
    top: -50,
    width: 150,
    height: 150,
    borderRadius: 75,
    backgroundColor: 'rgba(255,92,122,0.16)',
    pointerEvents: 'none',
  },
  // The border takes one point of each side.
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 9,
    paddingHorizontal: 11,
    paddingTop: 10,
    paddingBottom: 9,
  },
  ring: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  ringHole: {
    width: 28,
    height: 28,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#15161b',
  },
  names: { flex: 1, gap: 1 },
  username: { color: '#fff', fontSize: 13.5, fontWeight: '800' },
  kind: { color: 'rgba(255,255,255,0.6)', fontSize: 10.5 },
  voice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 11,
    paddingTop: 6,
    paddingBottom: 13,
  },
  left: {
    width: 36,
    textAlign: 'right',
    color: 'rgba(255,255,255,0.85)',
    fontSize: 11.5,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
  },
  voiceCaption: { paddingHorizontal: 13, paddingBottom: 13 },
  voiceWords: { color: 'rgba(255,255,255,0.92)', fontSize: 13, lineHeight: 18 },
  // Over the borders at the card's sides.
  frame: { width: WIDTH, marginHorizontal: -1, backgroundColor: '#0c0d10' },
  overFrame: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  play: {
    width: 46,
    height: 46,
    borderRadius: 23,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  momentCaption: { paddingHorizontal: 11, paddingVertical: 9 },
  momentWords: { color: '#fff', fontSize: 12.5, lineHeight: 17 },
});
