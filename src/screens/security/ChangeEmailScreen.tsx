import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { SessionUser } from '#/contract/auth';
import type { Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  onSaved: (changes: Partial<SessionUser>) => void;
}

export function ChangeEmailScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Change e-mail" open={open} onClose={onClose} />;
}
