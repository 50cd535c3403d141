import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { OpenGroupRequest } from '#/lib/chat/openGroup';
import { LEVELS } from '#/lib/levels';
import type { Session } from '#/sessionStore';

export interface GroupChatProps {
  /** The chat on show; null keeps the page closed. */
  group: OpenGroupRequest | null;
  token: string;
  session: Session;
  onClose: () => void;
  onGroupCall: (group: { group_id: string; name: string }, video: boolean) => void;
  onOpenUser: (username: string) => void;
}

export function GroupChatModal({ group, onClose }: GroupChatProps) {
  return (
    <NotBuiltPage title="This group" open={group !== null} onClose={onClose} zIndex={LEVELS.groupChat} />
  );
}
