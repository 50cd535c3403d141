import { NotBuiltSheet } from '#/components/page/NotBuilt';
import type { StoryShareCard } from '#/contract/overlays';

interface Props {
  open: boolean;
  /** A post to put into the story. */
  shareCard: StoryShareCard | null;
  token: string;
  onClose: () => void;
  onPostingStart: () => void;
  /** 0 to 1. */
  onUploadProgress: (fraction: number) => void;
  onPosted: (ok: boolean, message?: string) => void;
}

export function StoryCreator({ open, onClose }: Props) {
  return <NotBuiltSheet title="The story creator" open={open} onClose={onClose} />;
}
