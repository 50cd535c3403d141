import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  /** null: taken off. */
  onRingChanged: (ring: string | null) => void;
}

export function RingsScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Rings" open={open} onClose={onClose} />;
}
