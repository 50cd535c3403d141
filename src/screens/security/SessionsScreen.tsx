import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
}

export function SessionsScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Signed-in devices" open={open} onClose={onClose} />;
}
