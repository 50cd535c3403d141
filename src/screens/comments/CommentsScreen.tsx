import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { PostView } from '#/api/postView';
import { NotBuiltSheet } from '#/components/page/NotBuilt';

interface Props {
  open: boolean;
  post: PostView;
  token: string;
  /** The reader's username. */
  me: string;
  onClose: () => void;
  onCountChange: (count: number) => void;
  onOpenProfile: (username: string) => void;
  /** Stays in view above the sheet. */
  anchorRef?: RefObject<View | null>;
}

export function CommentsScreen({ open, onClose }: Props) {
  return <NotBuiltSheet title="Comments" open={open} onClose={onClose} />;
}
