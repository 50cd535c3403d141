import { useEffect, useEffectEvent } from 'react';
import { FlatList } from 'react-native';
import { useAim } from '#/components/aim';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import type { UserSummary } from '#/contract/user';
import { onBlocksChanged, unblockPerson } from '#/lib/profiles/block';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { social } from '#/social';
import { PersonRow } from './PersonRow';
import { useList, usePending } from './useList';

interface Props {
  open: boolean;
  token: string;
  onBack: () => void;
}

export function BlockedAccounts({ open, token, onBack }: Props) {
  const load = (session: string) => social.blockedList(session).then(({ users }) => users ?? []);
  const { list, setList, reload } = useList(open, token, load, { keep: true });
  const again = useEffectEvent(reload);
  useEffect(() => (open ? onBlocksChanged(() => again()) : undefined), [open]);
  const { isPending, during } = usePending();
  const unblock = (person: UserSummary) =>
    during(person.user_id, async () => {
      await unblockPerson(token, person);
      setList((held) => held?.filter(({ user_id }) => user_id !== person.user_id) ?? null);
    });
  const aim = useAim(list);
  return (
    <Panel open={open} title="Blocked accounts" onBack={onBack}>
      <FlatList
        data={list ?? []}
        keyExtractor={({ user_id }) => user_id}
        contentContainerStyle={aim}
        ListEmptyComponent={
          <Empty loading={!list}>{list === UNREACHED ? COMES_LATER : "You haven't blocked anyone."}</Empty>
        }
        renderItem={({ item }) => (
          <PersonRow
            person={item}
            face={{ avatarKind: item.avatar_kind, avatarRef: item.avatar_ref, ring: item.ring }}
            pending={isPending(item.user_id)}
            actionLabel="Unblock"
            onAction={() => void unblock(item)}
          />
        )}
      />
    </Panel>
  );
}
