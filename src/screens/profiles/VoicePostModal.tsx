import { NotBuiltSheet } from '#/components/page/NotBuilt';
import type { SharedVoicePost } from '#/contract/chat';

interface Props {
  /** Of the voice post. */
  id: string;
  /** Shown until the server has answered. */
  initial?: SharedVoicePost;
  token: string;
  /** The reader's username. */
  me: string;
  onClose: () => void;
  onOpenUser?: (username: string) => void;
}

/** Drawn while it is open. */
export function VoicePostModal({ onClose }: Props) {
  return <NotBuiltSheet title="The voice post" open onClose={onClose} />;
}
