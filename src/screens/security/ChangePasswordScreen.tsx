import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
}

export function ChangePasswordScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Change password" open={open} onClose={onClose} />;
}
