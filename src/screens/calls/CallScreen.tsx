import { NotBuiltSheet } from '#/components/page/NotBuilt';
import type { CallLog, DirectCall } from '#/lib/calls/call';

interface Props {
  call: DirectCall | null;
  token: string;
  userId: string;
  onHangup: () => void;
  onAccept: () => void;
  /** Once, when a call that the user placed has gone. */
  onCallLog: (log: CallLog) => void;
}

export function CallScreen({ call, onHangup }: Props) {
  return <NotBuiltSheet title="Calls" open={call !== null} onClose={onHangup} />;
}
