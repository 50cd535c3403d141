import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { Convo } from '#/lib/chat/convo';

interface Props {
  /** The conversation on show; null keeps the page closed. */
  convo: Convo | null;
  token: string;
  meUsername: string;
  /** Loads again at each change. */
  refreshKey: number;
  onClose: () => void;
  onStartCall: (convo: Convo, video: boolean) => void;
  onOpenProfile: (username: string) => void;
  onRead: () => void;
  onRequestResolved: (accepted: boolean) => void;
}

export function ThreadScreen({ convo, onClose }: Props) {
  return <NotBuiltPage title="This conversation" open={convo !== null} onClose={onClose} />;
}
