import { NotBuiltPage } from '#/components/page/NotBuilt';

interface Props {
  open: boolean;
  onClose: () => void;
  initialTab: 'rules' | 'child';
}

export function GuidelinesScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Community guidelines" open={open} onClose={onClose} />;
}
