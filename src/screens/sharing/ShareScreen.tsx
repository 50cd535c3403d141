import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { PostView } from '#/api/postView';
import { NotBuiltSheet } from '#/components/page/NotBuilt';

interface Props {
  open: boolean;
  post: PostView;
  token: string;
  /** The sender's username. */
  me: string;
  onClose: () => void;
  /** With the number of people that it went to. */
  onShared: (count: number) => void;
  /** Stays in view above the sheet. */
  anchorRef?: RefObject<View | null>;
}

export function ShareScreen({ open, onClose }: Props) {
  return <NotBuiltSheet title="Sharing" open={open} onClose={onClose} />;
}
