import { useEffect, useState } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAim } from '#/components/aim';
import { Icon } from '#/components/icons/Icon';
import { AppModal } from '#/components/overlay/AppModal';
import { Confirm } from '#/components/overlay/Confirm';
import { BackButton } from '#/components/page/BackButton';
import { Empty } from '#/components/page/Empty';
import { SearchField } from '#/components/page/SearchField';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { FollowListUser } from '#/contract/people';
import type { Peer } from '#/lib/chat/convo';
import type { Person } from '#/lib/person';
import { createFollowList, type FollowKind } from '#/lib/profiles/followList';
import { useStore } from '#/lib/store';

export type { FollowKind };

interface Props {
  open: boolean;
  /** Whose list it is. */
  person: Peer;
  kind: FollowKind;
  title?: string;
  token: string;
  onClose: () => void;
  onOpenProfile: (person: Person) => void;
}

/** Who follows somebody, or whom they follow. */
export function FollowListScreen({ open, ...props }: Props) {
  return (
    <AppModal visible={open} animationType="fade" statusBarTranslucent onRequestClose={props.onClose}>
      <Page key={`${props.kind} ${props.person.user_id}`} {...props} />
    </AppModal>
  );
}

function Page({ person, kind, title, token, onClose, onOpenProfile }: Omit<Props, 'open'>) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const [list] = useState(() => createFollowList(token, person, kind));
  const { users, withheld, error, paging, query } = useStore(list);
  const [leaving, setLeaving] = useState<FollowListUser | null>(null);
  useEffect(() => list.open(), [list]);
  const aim = useAim(users, query);

  function press(user: FollowListUser) {
    if (user.is_following && user.is_private) setLeaving(user);
    else void list.setFollowing(user, !(user.is_following || user.requested));
  }
  const nobody = kind === 'following' ? 'Not following anyone yet.' : 'No followers yet.';
  return (
    <View style={[styles.page, { paddingTop: insets.top + 10 }]}>
      <View style={styles.header}>
        <BackButton onPress={onClose} size={36} iconSize={22} hitSlop={4} />
        <View style={styles.titles}>
          <Text numberOfLines={1} style={[styles.username, { color: theme.text }]}>
            {person.username}
          </Text>
          <Text accessibilityRole="header" style={[styles.title, { color: theme.text2 }]}>
            {title ?? (kind === 'followers' ? 'Followers' : 'Following')}
          </Text>
        </View>
      </View>
      <SearchField
        value={query}
        placeholder="Search"
        onChange={list.search}
        onClear={() => list.search('')}
        style={styles.search}
      />
      {!users ? (
        <Empty loading />
      ) : withheld ? (
        <Withheld kind={kind} />
      ) : (
        <FlatList
          data={users}
          keyExtractor={keyOf}
          renderItem={({ item }) => <Row user={item} onOpen={onOpenProfile} onFollow={press} />}
          keyboardShouldPersistTaps={aim ? 'always' : 'handled'}
          onEndReached={() => void list.more()}
          onEndReachedThreshold={0.5}
          ListEmptyComponent={<Empty>{error || (query.trim() ? 'No one matches that.' : nobody)}</Empty>}
          ListFooterComponent={
            paging ? <ActivityIndicator color={theme.text2} style={styles.paging} /> : null
          }
          contentContainerStyle={[{ paddingBottom: insets.bottom + 20 }, aim]}
        />
      )}
      <Confirm
        open={leaving !== null}
        title={`Unfollow @${leaving?.username}?`}
        message="This account is private — you'll need to send a new follow request to follow them again."
        confirmLabel="Unfollow"
        destructive
        onCancel={() => setLeaving(null)}
        onConfirm={() => {
          setLeaving(null);
          if (leaving) void list.setFollowing(leaving, false);
        }}
      />
    </View>
  );
}

const keyOf = (user: FollowListUser) => user.user_id;

function Withheld({ kind }: { kind: FollowKind }) {
  const theme = useTheme();
  return (
    <View style={styles.withheld}>
      <View style={[styles.lock, { backgroundColor: theme.fill }]}>
        <Icon name="lock" size={26} color={theme.text} />
      </View>
      <Text style={[styles.withheldTitle, { color: theme.text }]}>This account is private</Text>
      <Text style={[styles.withheldText, { color: theme.text2 }]}>
        Follow this account to see who they {kind === 'followers' ? 'are followed by' : 'follow'}.
      </Text>
    </View>
  );
}

interface RowProps {
  user: FollowListUser;
  onOpen: (person: Person) => void;
  onFollow: (user: FollowListUser) => void;
}

function Row({ user, onOpen, onFollow }: RowProps) {
  const theme = useTheme();
  const label = user.is_following ? 'Following' : user.requested ? 'Requested' : 'Follow';
  const isFilled = label === 'Follow';
  return (
    <View style={styles.row}>
      <Touchable
        label={[`@${user.username}`, user.name].filter(Boolean).join(', ')}
        onPress={() => onOpen(user)}
        style={styles.person}
      >
        <Avatar
          size={44}
          name={user.name}
          avatarKind={user.avatar_kind}
          avatarRef={user.avatar_ref}
          ring={user.ring}
        />
        <View style={styles.names}>
          <Text numberOfLines={1} style={[styles.handle, { color: theme.text }]}>
            @{user.username}
          </Text>
          {!!user.name && (
            <Text numberOfLines={1} style={[styles.name, { color: theme.text2 }]}>
              {user.name}
            </Text>
          )}
        </View>
      </Touchable>
      {user.is_me ? (
        <Text style={[styles.you, { color: theme.text3 }]}>You</Text>
      ) : (
        <Touchable
          label={`${label}, ${user.username}`}
          reach={5}
          once
          onPress={() => onFollow(user)}
          style={[
            styles.button,
            isFilled
              ? { backgroundColor: theme.primary, borderColor: theme.primary }
              : { backgroundColor: theme.fill, borderColor: theme.hairline },
          ]}
        >
          <Text style={[styles.buttonText, { color: isFilled ? '#ffffff' : theme.text }]}>{label}</Text>
        </Touchable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingBottom: 8, paddingHorizontal: 12 },
  titles: { flex: 1 },
  username: { fontSize: 16.5, fontWeight: '700' },
  title: { fontSize: 12.5 },
  search: { marginHorizontal: 16, marginBottom: 8 },
  paging: { marginVertical: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  person: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8 },
  names: { flex: 1 },
  handle: { fontSize: 14.5, fontWeight: '700' },
  name: { fontSize: 13, marginTop: 1, textAlign: 'left' },
  you: { fontSize: 13.5, fontWeight: '600' },
  button: {
    minWidth: 92,
    height: 34,
    borderRadius: 10,
    borderWidth: StyleSheet.hairlineWidth,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  buttonText: { fontSize: 13.5, fontWeight: '700' },
  withheld: { alignItems: 'center', gap: 8, paddingTop: 60, paddingHorizontal: 40 },
  lock: { width: 60, height: 60, borderRadius: 30, alignItems: 'center', justifyContent: 'center' },
  withheldTitle: { fontSize: 16, fontWeight: '700' },
  withheldText: { fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
