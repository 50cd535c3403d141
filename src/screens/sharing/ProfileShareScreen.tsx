import { NotBuiltSheet } from '#/components/page/NotBuilt';

interface Props {
  open: boolean;
  /** Whose profile is passed on. */
  username: string;
  token: string;
  onClose: () => void;
}

export function ProfileShareScreen({ open, onClose }: Props) {
  return <NotBuiltSheet title="Sharing a profile" open={open} onClose={onClose} />;
}
