import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { MomentPicture } from '#/components/canvas/MomentPicture';
import { GatedPress } from '#/components/chat/MessageTouch';
import { MessageText } from '#/components/chat/MessageText';
import { Icon, type IconName } from '#/components/icons/Icon';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import type { UserSummary } from '#/contract/user';
import { BRAND_LINE } from '#/lib/brand';
import type { ChatRow } from '#/lib/chat/conversation/types';
import type { Person } from '#/lib/person';
import type { RowActs } from '../acts';
import { BubbleBox, corners } from './BubbleBox';
import { VoicePlayer } from './VoicePlayer';

interface Props {
  row: ChatRow;
  acts: RowActs;
}

/** A voice post that somebody passed on, and what they said to it. */
export function SharedPost({ row, acts }: Props) {
  const theme = useTheme();
  const { post } = row;
  if (!post) return <Gone row={row} icon="waveform" text="This post is no longer available" />;
  return (
    <Passed row={row}>
      <GatedPress
        label={`Voice post of ${post.author.username}`}
        onPress={() => acts.openPost(post)}
        style={[styles.card, styles.post, { backgroundColor: theme.fill, borderColor: theme.hairline }]}
      >
        <Author person={post.author} onOpen={acts.openUser} />
        <View style={styles.player}>
          <LinearGradient colors={BRAND_LINE} start={TOP_LEFT} end={BOTTOM_RIGHT} style={styles.disc} />
          <VoicePlayer
            row={row}
            player={acts.player}
            seed={post.id}
            seconds={post.duration_s || 0}
            bars={22}
            height={28}
            button={{ size: 34, icon: 14, color: '#fff' }}
            colors={{ played: theme.text, rest: theme.text3 }}
          />
        </View>
        <Caption text={post.caption} />
      </GatedPress>
    </Passed>
  );
}

export function SharedMoment({ row, acts }: Props) {
  const theme = useTheme();
  const { moment } = row;
  if (!moment) return <Gone row={row} icon="image" text="This Moment is no longer available" />;
  const isVideo = moment.media_kind === 'video';
  return (
    <Passed row={row}>
      <GatedPress
        label={`Moment of ${moment.author.username}`}
        onPress={() => acts.openMoment(moment)}
        style={[styles.card, styles.moment, { backgroundColor: theme.fill, borderColor: theme.hairline }]}
      >
        <View style={styles.padded}>
          <Author person={moment.author} onOpen={acts.openUser} />
        </View>
        <View style={styles.picture}>
          <MomentPicture moment={moment} width={CARD_WIDTH} height={CARD_WIDTH} />
          {isVideo && (
            <View style={styles.badge}>
              <Icon name="play" size={20} color="#fff" fill="#fff" strokeWidth={0} />
            </View>
          )}
        </View>
        {!!moment.caption && (
          <View style={styles.padded}>
            <Caption text={moment.caption} />
          </View>
        )}
      </GatedPress>
    </Passed>
  );
}

function Author({ person, onOpen }: { person: UserSummary; onOpen: (person: Person) => void }) {
  const { text } = useTheme();
  return (
    <GatedPress
      label={`${person.name || person.username}’s profile`}
      onPress={() => person.username && onOpen(person)}
      style={styles.author}
    >
      <Avatar
        name={person.name}
        size={24}
        avatarKind={person.avatar_kind}
        avatarRef={person.avatar_ref}
        ring={person.ring}
      />
      <Text numberOfLines={1} style={[styles.username, { color: text }]}>
        {person.username}
      </Text>
    </GatedPress>
  );
}

function Caption({ text }: { text: string }) {
  const theme = useTheme();
  if (!text) return null;
  return (
    <Text numberOfLines={2} style={[styles.caption, { color: theme.text }]}>
      {text}
    </Text>
  );
}

function Gone({ row, icon, text }: { row: ChatRow; icon: IconName; text: string }) {
  const theme = useTheme();
  const side = row.from === 'me' ? corners.mine : corners.others;
  return (
    <Passed row={row}>
      <View style={[side, styles.gone, { backgroundColor: theme.fill }]}>
        <Icon name={icon} size={16} color={theme.text3} />
        <Text style={[styles.goneText, { color: theme.text3 }]}>{text}</Text>
      </View>
    </Passed>
  );
}

/** What was passed on, and below it the words that came with it. */
function Passed({ row: { from, text }, children }: { row: ChatRow; children: ReactNode }) {
  const mine = from === 'me';
  return (
    <View style={[styles.column, mine ? styles.mine : styles.others]}>
      {children}
      {!!text && (
        <BubbleBox mine={mine}>
          <MessageText text={text} own={mine} size={14} lineHeight={19} />
        </BubbleBox>
      )}
    </View>
  );
}

const TOP_LEFT = { x: 0, y: 0 };
const BOTTOM_RIGHT = { x: 1, y: 1 };
/** Of a Moment's card, whose picture is as high. */
const CARD_WIDTH = 220;

const styles = StyleSheet.create({
  column: { maxWidth: '80%', gap: 6 },
  mine: { alignSelf: 'flex-end', alignItems: 'flex-end' },
  others: { alignSelf: 'flex-start', alignItems: 'flex-start' },
  card: { borderWidth: 1, borderRadius: 18, overflow: 'hidden' },
  post: { width: 240, maxWidth: '100%', padding: 12, gap: 10 },
  moment: { width: CARD_WIDTH, maxWidth: '100%' },
  padded: { padding: 10 },
  player: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  disc: { position: 'absolute', left: 0, width: 34, height: 34, borderRadius: 17 },
  picture: {
    width: '100%',
    height: CARD_WIDTH,
    backgroundColor: '#111',
    alignItems: 'center',
    justifyContent: 'center',
  },
  badge: {
    width: 46,
    height: 46,
    borderRadius: 23,
    backgroundColor: 'rgba(0,0,0,0.5)',
    alignItems: 'center',
    justifyContent: 'center',
  },
  author: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  username: { flexShrink: 1, fontSize: 13, fontWeight: '700' },
  caption: { fontSize: 13, lineHeight: 18 },
  gone: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 9, paddingHorizontal: 13 },
  goneText: { flexShrink: 1, fontSize: 13, fontStyle: 'italic' },
});
