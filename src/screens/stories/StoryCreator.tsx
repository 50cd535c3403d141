import { NotBuiltSheet } from '#/components/page/NotBuilt';
import type { StoryShareCard } from '#/contract/overlays';

interface Props {
  open: boolean;
  /** A post to put into the story. */
  shareCard: StoryShareCard | null;
  token: string;
  onClose: () => void;
  /** The story is handed to `lib/posting/storyPosting`; home shows how far it is. */
  onPostingStart: () => void;
}

export function StoryCreator({ open, onClose }: Props) {
  return <NotBuiltSheet title="The story creator" open={open} onClose={onClose} />;
}
