import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
}

export function TimeManagementScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Time management" open={open} onClose={onClose} />;
}
