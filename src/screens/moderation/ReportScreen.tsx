import { NotBuiltSheet } from '#/components/page/NotBuilt';

interface Props {
  open: boolean;
  postId: string;
  token: string;
  onClose: () => void;
  /** Before `onClose`, when a report was sent. */
  onReported: () => void;
}

export function ReportScreen({ open, onClose }: Props) {
  return <NotBuiltSheet title="Reporting" open={open} onClose={onClose} />;
}
