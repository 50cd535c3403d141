import { NotBuiltSheet } from '#/components/page/NotBuilt';
import type { MomentPost } from '#/contract/moments';

interface Props {
  open: boolean;
  /** To show at once, else the Moment's id. */
  post?: MomentPost | null;
  postId?: string;
  token: string;
  /** The reader's username. */
  me: string;
  onClose: () => void;
  onOpenUser?: (username: string) => void;
  withComments?: boolean;
}

export function MomentPostScreen({ open, onClose }: Props) {
  return <NotBuiltSheet title="The Moment" open={open} onClose={onClose} />;
}
