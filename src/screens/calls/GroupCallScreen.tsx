import { NotBuiltSheet } from '#/components/page/NotBuilt';
import type { SessionUser } from '#/contract/auth';
import type { GroupCall } from '#/lib/calls/call';

interface Props {
  call: GroupCall | null;
  token: string;
  me: SessionUser;
  onEnd: () => void;
  onAccept: () => void;
}

export function GroupCallScreen({ call, onEnd }: Props) {
  return <NotBuiltSheet title="Group calls" open={call !== null} onClose={onEnd} />;
}
