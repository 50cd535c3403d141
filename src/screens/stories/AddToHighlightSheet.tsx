import { NotBuiltSheet } from '#/components/page/NotBuilt';

interface Props {
  open: boolean;
  token: string;
  storyId: string | null;
  onClose: () => void;
  onDone: () => void;
}

export function AddToHighlightSheet({ open, onClose }: Props) {
  return <NotBuiltSheet title="Adding to a highlight" open={open} onClose={onClose} />;
}
