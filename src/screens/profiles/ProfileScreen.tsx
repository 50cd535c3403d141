import { NotBuilt } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';

interface Props {
  session: Session;
  refreshKey?: number;
  onEditProfile: () => void;
  onOpenUser: (username: string) => void;
  onAvatarChanged: () => void;
}

export function ProfileScreen(_: Props) {
  return <NotBuilt title="Your profile" />;
}
