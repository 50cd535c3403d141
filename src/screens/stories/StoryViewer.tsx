import { NotBuiltSheet } from '#/components/page/NotBuilt';
import type { StoryItem } from '#/contract/stories';
import type { UserSummary } from '#/contract/user';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';

interface Props {
  open: boolean;
  items: StoryItem[];
  author: UserSummary | null;
  /** The viewer's own stories. */
  mine: boolean;
  /** The avatar that the viewer grows from. */
  originRect: StoryOriginRect | null;
  token: string;
  /** The viewer's username. */
  me: string;
  onClose: () => void;
  onAddToHighlight: (story: StoryItem) => void;
  onDeleted: () => void;
  onChanged: () => void;
  onOpenUser: (username: string) => void;
}

export function StoryViewer({ open, onClose }: Props) {
  return <NotBuiltSheet title="The story viewer" open={open} onClose={onClose} />;
}
