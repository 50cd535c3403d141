import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  onOpenProfile: (username: string) => void;
}

export function AdminScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Moderation" open={open} onClose={onClose} />;
}
