import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, type IconName } from '#/components/icons/Icon';
import { PhotoSourceSheet } from '#/components/media/PhotoSourceSheet';
import { AppModal } from '#/components/overlay/AppModal';
import { Confirm } from '#/components/overlay/Confirm';
import { BackButton } from '#/components/page/BackButton';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { ChatGroup, GroupMember } from '#/contract/chat';
import type { GroupState } from '#/contract/groups';
import { leadElsewhere } from '#/lib/overlayCount';
import type { Person } from '#/lib/person';
import { showToast } from '#/lib/toastBus';
import { touchProps } from '#/lib/touchAnchor';
import { useWriting } from '#/lib/useWriting';
import { hideKeyboard } from '#/platform/keyboard';
import type { Session } from '#/sessionStore';
import { written } from '#/shared/written';
import { AddPeople } from './AddPeople';
import { GroupNameField } from './GroupNameField';
import { GroupPicture } from './GroupPicture';
import { MemberMenu } from './MemberMenu';
import { MemberRow } from './MemberRow';
import { ModalHeader } from './ModalHeader';
import { useGroupAdmin } from './useGroupAdmin';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  session: Session;
  group: ChatGroup;
  members: GroupMember[];
  /** The group as it stands after a change. */
  onData: (state: GroupState) => void;
  /** The user has left the group, or deleted it. */
  onLeft: () => void;
  silenced: boolean;
  onSilence: (on: boolean) => void;
  onOpenUser: (person: Person) => void;
}

type Question = 'leave' | 'delete' | GroupMember;

/** The page closes before the profile comes. */
const PROFILE_AFTER_MS = 60;
/** Height of the part at the top where failures are told. */
const TOP_H = 160;

/** Who is in a group, and what can be done with it. */
export function GroupInfoModal({ open, ...rest }: Props) {
  return (
    <AppModal visible={open} animationType="slide" statusBarTranslucent onRequestClose={rest.onClose}>
      <Page {...rest} />
    </AppModal>
  );
}

/** Begins anew with each opening. */
function Page(props: Omit<Props, 'open'>) {
  const { token, session, group, members, silenced, onSilence, onClose, onOpenUser } = props;
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const admin = useGroupAdmin(token, group.group_id, props.onData, props.onLeft);
  const [sheet, setSheet] = useState<'photo' | 'add' | null>(null);
  const [menu, setMenu] = useState<GroupMember | null>(null);
  const [asks, setAsks] = useState<Question | null>(null);
  const scrolled = useRef(0);
  useEffect(() => {
    // Far down among the members, the error's line at the top is out of sight.
    if (admin.error && scrolled.current > TOP_H) showToast(admin.error);
  }, [admin.error]);
  const me = session.user.user_id;
  const { is_admin, created_by, avatar_ref } = group;

  function openProfile(person: Person) {
    leadElsewhere(() => true);
    setTimeout(() => onOpenUser(person), PROFILE_AFTER_MS);
  }
  function confirmed() {
    setAsks(null);
    if (asks === 'leave') void admin.leave();
    else if (asks === 'delete') void admin.deleteForAll();
    else if (asks) void admin.remove(asks.user_id);
  }

  const top = (
    <View style={styles.top}>
      <GroupPicture
        size={96}
        badge={30}
        avatarRef={avatar_ref}
        picked={admin.photo}
        onPress={is_admin ? () => setSheet('photo') : undefined}
      />
      {is_admin ? (
        <NameField
          name={group.name}
          about={`group name ${token} ${group.group_id}`}
          busy={admin.busy}
          onRename={admin.rename}
        />
      ) : (
        <Text style={[styles.name, { color: theme.text }]}>{group.name}</Text>
      )}
      <Text style={[styles.count, { color: theme.text3 }]}>
        {members.length} people{is_admin && ' · You are an admin'}
      </Text>
      {admin.error !== '' && (
        <Text accessibilityRole="alert" style={[styles.error, { color: theme.notify }]}>
          {admin.error}
        </Text>
      )}
      {is_admin && (
        <Touchable onPress={() => setSheet('add')} style={styles.row}>
          <View style={[styles.disc, { backgroundColor: theme.fill }]}>
            <Icon name="users-plus" size={20} color={theme.primary} />
          </View>
          <Text style={[styles.rowText, { color: theme.primary }]}>Add people</Text>
        </Touchable>
      )}
    </View>
  );
  return (
    <View {...touchProps} style={[styles.page, { backgroundColor: theme.bg }]}>
      <ModalHeader
        title="Group info"
        left={<BackButton onPress={onClose} hitSlop={8} />}
        right={
          admin.busy && (
            <ActivityIndicator color={theme.text2} accessibilityLabel="Saving" style={styles.busy} />
          )
        }
      />
      <FlatList
        data={members}
        keyExtractor={({ user_id }) => user_id}
        keyboardShouldPersistTaps="handled"
        onScroll={({ nativeEvent }) => (scrolled.current = nativeEvent.contentOffset.y)}
        scrollEventThrottle={48}
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
        ListHeaderComponent={top}
        renderItem={({ item }) => {
          const isMe = item.user_id === me;
          const isOpen = !isMe && item.username !== '';
          return (
            <MemberRow
              member={item}
              isMe={isMe}
              onPress={isOpen ? () => openProfile(item) : undefined}
              onMenu={is_admin && !isMe && item.user_id !== created_by ? () => setMenu(item) : undefined}
            />
          );
        }}
        ListFooterComponent={
          <View style={[styles.ends, { borderTopColor: theme.hairline }]}>
            <EndRow
              icon={silenced ? 'bell' : 'bell-off'}
              title={silenced ? 'Unmute notifications' : 'Mute notifications'}
              onPress={() => onSilence(!silenced)}
            />
            <EndRow icon="logout" title="Leave group" danger onPress={() => setAsks('leave')} />
            {is_admin && (
              <EndRow
                icon="trash"
                title="Delete group for everyone"
                danger
                onPress={() => setAsks('delete')}
              />
            )}
          </View>
        }
      />
      <PhotoSourceSheet
        open={sheet === 'photo'}
        onClose={() => setSheet(null)}
        title="Group photo"
        circle
        onPicked={(asset) => void admin.setPicture(asset)}
        onRemove={avatar_ref ? () => void admin.removePicture() : undefined}
        removeTitle="Remove photo"
      />
      <MemberMenu
        member={menu}
        isCreator={created_by === me}
        onClose={() => setMenu(null)}
        onMute={(member, seconds) => void admin.mute(member.user_id, seconds)}
        onAdmin={(member, on) => void admin.setAdmin(member.user_id, on)}
        onRemove={setAsks}
      />
      <AddPeople
        open={sheet === 'add'}
        onClose={() => setSheet(null)}
        token={token}
        me={session.user}
        groupId={group.group_id}
        memberIds={members.map(({ user_id }) => user_id)}
        onAdd={admin.add}
      />
      <Confirm
        open={asks !== null}
        destructive
        {...questionOf(asks)}
        onCancel={() => setAsks(null)}
        onConfirm={confirmed}
      />
    </View>
  );
}

function questionOf(asks: Question | null) {
  if (asks === 'delete') {
    const message = 'The group and all its messages are gone for everyone.';
    return { title: 'Delete this group?', message, confirmLabel: 'Delete' };
  }
  if (asks === 'leave' || !asks) {
    const message = 'You will stop getting its messages.';
    return { title: 'Leave this group?', message, confirmLabel: 'Leave' };
  }
  const title = `Remove ${asks.name || asks.username}?`;
  return { title, message: 'They will no longer be in the group.', confirmLabel: 'Remove' };
}

interface NameFieldProps {
  name: string;
  /** As in `useWriting`. */
  about: string;
  busy: boolean;
  /** Answers whether the server took it. */
  onRename: (name: string) => Promise<boolean>;
}

function NameField({ name, about, busy, onRename }: NameFieldProps) {
  const theme = useTheme();
  /** null: the field shows the group's name, also when another admin changes that. */
  const [typed, setTyped, writing] = useWriting<string | null>(true, about, null);
  const draft = typed ?? name;
  const wanted = written(draft);
  const isNew = wanted !== '' && wanted !== name;
  async function save() {
    hideKeyboard();
    if (!isNew || (await writing.save(() => onRename(wanted))))
      setTyped((held) => (held === typed ? null : held));
  }
  return (
    <>
      <GroupNameField
        value={draft}
        onChange={(text) => setTyped(text === name ? null : text)}
        onSubmit={() => void save()}
        style={styles.field}
      />
      {isNew && (
        <Touchable
          disabled={busy}
          onPress={() => void save()}
          style={[styles.save, { backgroundColor: theme.primary }, busy && styles.off]}
        >
          <Text style={styles.saveText}>Save name</Text>
        </Touchable>
      )}
    </>
  );
}

interface EndRowProps {
  icon: IconName;
  title: string;
  danger?: boolean;
  onPress: () => void;
}

function EndRow({ icon, title, danger = false, onPress }: EndRowProps) {
  const theme = useTheme();
  const color = danger ? theme.notify : theme.text;
  return (
    <Touchable onPress={onPress} style={styles.row}>
      <View style={styles.disc}>
        <Icon name={icon} size={20} color={color} />
      </View>
      <Text style={[styles.rowText, { color }]}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  busy: { width: 44 },
  top: { alignItems: 'center', gap: 10, paddingTop: 12, paddingBottom: 4 },
  name: { fontSize: 20, fontWeight: '800', textAlign: 'center', paddingHorizontal: 16, maxWidth: '100%' },
  field: { fontSize: 20, fontWeight: '800' },
  save: { height: 36, borderRadius: 18, paddingHorizontal: 18, justifyContent: 'center' },
  saveText: { color: '#fff', fontSize: 14, fontWeight: '700' },
  off: { opacity: 0.5 },
  count: { fontSize: 13 },
  error: { fontSize: 12.5, fontWeight: '600', textAlign: 'center', paddingHorizontal: 24 },
  row: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 6,
  },
  disc: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  rowText: { flex: 1, fontSize: 14.5, fontWeight: '600' },
  ends: { marginTop: 10, paddingTop: 8, borderTopWidth: StyleSheet.hairlineWidth },
});
