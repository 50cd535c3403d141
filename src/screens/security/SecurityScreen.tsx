import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';

interface Props {
  visible: boolean;
  session: Session;
  onClose: () => void;
  onChanged: (session: Session) => void;
}

export function SecurityScreen({ visible, onClose }: Props) {
  return <NotBuiltPage title="Two-factor sign-in" open={visible} onClose={onClose} />;
}
