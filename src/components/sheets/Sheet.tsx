import { useState, type ReactNode } from 'react';
import { getAnchor, type TouchAnchor } from '#/lib/touchAnchor';
import { BottomSheet } from './BottomSheet';
import { MenuPop } from './MenuPop';

export interface SheetProps {
  open: boolean;
  /** The scrim or the back button was pressed; the caller sets `open` to false. */
  onClose: () => void;
  title?: string;
  /** Always a bottom sheet, and a higher one: for lists that scroll themselves. */
  tall?: boolean;
  /** Always a bottom sheet: for content with a text field. */
  bottom?: boolean;
  /** As a rule `SheetGroup`s of `SheetRow`s. Of React's contexts only the theme follows them. */
  children?: ReactNode;
}

/** A menu at the finger that asked for it, or a bottom sheet when no touch did. */
export function Sheet({ open, onClose, title, tall = false, bottom = false, children }: SheetProps) {
  // Chosen at each opening and kept until the next, also while the sheet closes.
  const [wasOpen, setWasOpen] = useState(false);
  const [anchor, setAnchor] = useState<TouchAnchor | null>(null);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setAnchor(tall || bottom ? null : getAnchor());
  }
  const shared = { open, onClose, title, children };
  return anchor ? <MenuPop {...shared} anchor={anchor} /> : <BottomSheet {...shared} tall={tall} />;
}
