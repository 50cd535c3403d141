import { NotBuiltPage } from '#/components/page/NotBuilt';

interface Props {
  open: boolean;
  token: string;
  onBack: () => void;
}

export function SupportScreen({ open, onBack }: Props) {
  return <NotBuiltPage title="Report a problem" open={open} onClose={onBack} />;
}
