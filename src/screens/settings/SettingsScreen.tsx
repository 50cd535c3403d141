import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  onOpenSecurity: () => void;
  onOpenGuidelines: () => void;
  onOpenChildSafety: () => void;
  onOpenAdmin: () => void;
  onOpenSupport: () => void;
  onOpenEditProfile: () => void;
  onOpenPassword: () => void;
  onOpenSessions: () => void;
  onOpenChangeEmail: () => void;
  onOpenTimeManagement: () => void;
  onOpenUser: (username: string) => void;
  onLogout: () => void;
}

export function SettingsScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Settings" open={open} onClose={onClose} />;
}
