import { Panel } from '#/components/page/Panel';
import { useLast } from '#/components/useLast';
import type { OpenGroupRequest } from '#/lib/chat/openGroup';
import { LEVELS } from '#/lib/levels';
import { GroupChatPage, type GroupChatPageProps } from './GroupChatPage';

export interface GroupChatProps extends Omit<GroupChatPageProps, 'group' | 'open'> {
  /** The chat on show; null keeps the page closed. */
  group: OpenGroupRequest | null;
}

/** A group's chat, over the list of chats. */
export function GroupChatModal({ group, ...rest }: GroupChatProps) {
  // While the page slides out it shows what it was opened for.
  const shown = useLast(group);
  const open = group !== null;
  return (
    <Panel open={open} onBack={rest.onClose} noHeaderSpace calm gpu zIndex={LEVELS.groupChat}>
      {shown && <GroupChatPage key={shown.group_id} {...rest} group={shown} open={open} />}
    </Panel>
  );
}
