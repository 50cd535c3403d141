import { NotBuilt } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';
import type { Person } from '#/lib/person';

interface Props {
  session: Session;
  onOpenUser: (username: string, user?: Person) => void;
  onCreate: () => void;
  /** Videos play only while it is true. */
  visible?: boolean;
}

export function VisualFeedScreen(_: Props) {
  return <NotBuilt title="Moments" />;
}
