import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { MomentPost } from '#/contract/moments';

interface Props {
  open: boolean;
  title?: string;
  posts: MomentPost[];
  startId: string | null;
  token: string;
  /** The signed-in person's username. */
  me: string;
  onClose: () => void;
  onOpenUser: (username: string) => void;
  /** Loads the next Moments into `posts`. */
  onMore?: () => void;
}

export function MomentsFeedPage({ open, title = 'Moments', onClose }: Props) {
  return <NotBuiltPage title={title} open={open} onClose={onClose} />;
}
