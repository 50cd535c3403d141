import { useEffect } from 'react';
import { retainOverlay } from '#/lib/overlayCount';
import { Dialog } from './Dialog';

interface Props {
  open: boolean;
  title?: string;
  message?: string;
  confirmLabel?: string;
  cancelLabel?: string;
  /** The action can't be undone: its button is red. */
  destructive?: boolean;
  /** Neither button closes the dialog; the caller sets `open` to false. */
  onConfirm: () => void;
  onCancel: () => void;
}

/** The question before anything that can't be undone. */
export function Confirm({
  open,
  title = '',
  message = '',
  confirmLabel = 'Confirm',
  cancelLabel = 'Cancel',
  destructive = false,
  onConfirm,
  onCancel,
}: Props) {
  useEffect(() => (open ? retainOverlay() : undefined), [open]);
  if (!open) return null;
  return (
    <Dialog
      title={title}
      message={message}
      maxWidth={300}
      onClose={onCancel}
      buttons={[
        { text: cancelLabel, look: 'neutral', onPress: onCancel },
        { text: confirmLabel, look: destructive ? 'destructive' : 'primary', onPress: onConfirm },
      ]}
    />
  );
}
