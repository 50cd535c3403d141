import { NotBuiltSheet } from '#/components/page/NotBuilt';

interface Props {
  open: boolean;
  onClose: () => void;
  themeId: string;
  fontId: string;
  /** Whose chat it is, as its preview says it. */
  name: string;
  /** Of the chat's own photo on this phone; null where it can't have one. */
  chatKey: string | null;
  /** null for what stays as it is. */
  onApply: (look: { theme: string | null; font: string | null }) => void;
}

export function ChatCustomizeSheet({ open, onClose }: Props) {
  return <NotBuiltSheet title="Chat theme and font" open={open} onClose={onClose} />;
}
