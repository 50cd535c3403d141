import { NotBuiltPage } from '#/components/page/NotBuilt';

interface Props {
  open: boolean;
  token: string;
  onClose: () => void;
  onPosted: () => void;
}

export function NewVisualPostScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="New Moment" open={open} onClose={onClose} />;
}
