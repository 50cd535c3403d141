import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  onOpenRings: () => void;
  /** A ring that was put on since the profile loaded. */
  ringOverride: string | null | undefined;
  onSaved: (saved: { name: string; username?: string; bio?: string; gender?: string }) => void;
}

export function EditProfileScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Edit profile" open={open} onClose={onClose} />;
}
