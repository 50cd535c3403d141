import { StyleSheet, Text, View } from 'react-native';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { PostComment } from '#/contract/comments';
import { openAdminActions, useIsAdmin } from '#/lib/adminSession';
import { ageText } from '#/lib/ageText';
import { ownWay } from '#/lib/fromLeft';
import type { Person } from '#/lib/person';
import { openReport } from '../../moderation/report/openReport';

export interface CommentActions {
  /** Absent for answers. */
  onReply?: (comment: PostComment) => void;
  onDelete: (comment: PostComment) => void;
  onOpenUser?: (person: Person) => void;
}

interface Props extends CommentActions {
  comment: PostComment;
}

export function CommentRow({ comment, onReply, onDelete, onOpenUser }: Props) {
  const theme = useTheme();
  const isAdmin = useIsAdmin();
  const { id, author, text, created_at, can_delete, mine, parent_id } = comment;
  const { username, name, avatar_kind, avatar_ref } = author;
  const small = !!parent_id;
  const openAuthor = onOpenUser && (() => onOpenUser(author));
  const act = (title: string, onPress: () => void, color = theme.text2) => (
    <Touchable reach={{ top: 8, bottom: 8, left: 5, right: 5 }} onPress={onPress}>
      <Text style={[styles.act, { color }]}>{title}</Text>
    </Touchable>
  );
  return (
    <View style={[styles.row, small && styles.reply]}>
      <Touchable disabled={!openAuthor} label={`${username}’s profile`} onPress={openAuthor}>
        <Avatar size={small ? 24 : 32} name={name} avatarKind={avatar_kind} avatarRef={avatar_ref} />
      </Touchable>
      <View style={styles.texts}>
        <Text style={[small ? styles.smallText : styles.text, { color: theme.text }]}>
          <Text onPress={openAuthor} style={styles.username}>
            {username}
          </Text>{' '}
          {ownWay(text)}
        </Text>
        <View style={styles.acts}>
          <Text style={[styles.age, { color: theme.text3 }]}>{ageText(created_at)}</Text>
          {onReply && act('Reply', () => onReply(comment))}
          {can_delete && act('Delete', () => onDelete(comment), theme.notify)}
          {!mine &&
            act('Report', () =>
              openReport({
                commentId: id,
                commentKind: 'comment_story',
                person: author,
                displayName: username,
              }),
            )}
          {isAdmin &&
            !mine &&
            act(
              'Admin',
              () => openAdminActions({ kind: 'comment_story', id, username, user_id: author.user_id }),
              theme.primary,
            )}
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10, paddingVertical: 8 },
  reply: { paddingLeft: 42, paddingVertical: 6 },
  texts: { flex: 1, minWidth: 0 },
  text: { fontSize: 14, lineHeight: 19 },
  smallText: { fontSize: 13, lineHeight: 18 },
  username: { fontWeight: '700' },
  acts: { flexDirection: 'row', flexWrap: 'wrap', gap: 14, marginTop: 5 },
  age: { fontSize: 12 },
  act: { fontSize: 12, fontWeight: '600' },
});
