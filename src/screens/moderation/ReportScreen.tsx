import { NotBuiltSheet } from '#/components/page/NotBuilt';
import type { CommentKind } from '#/contract/comments';

interface Props {
  open: boolean;
  postId?: string;
  commentId?: string;
  commentKind?: CommentKind;
  messageId?: string;
  messageKind?: 'dm';
  /** Whose comment it is, for the texts of the screen. */
  displayName?: string;
  token: string;
  onClose: () => void;
  /** Before `onClose`, when a report was sent. */
  onReported?: () => void;
}

export function ReportScreen({ open, onClose }: Props) {
  return <NotBuiltSheet title="Reporting" open={open} onClose={onClose} />;
}
