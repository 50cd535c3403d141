import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import type { Highlight } from '#/contract/stories';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
import { social } from '#/social';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  /** One of the user's own. */
  highlight: Highlight | null;
  onEdit: (highlight: Highlight) => void;
  onDeleted: () => void;
}

/** What a long press on a highlight offers. */
export function HighlightContextSheet({ open, onClose, token, highlight, onEdit, onDeleted }: Props) {
  const { busy, run } = useAction(highlight?.id ?? '');

  function edit() {
    if (busy || !highlight) return;
    onClose();
    onEdit(highlight);
  }
  const remove = () =>
    run(async (isStillHere) => {
      if (!highlight) return;
      try {
        await social.deleteHighlight(token, highlight.id);
        if (isStillHere()) onClose();
        onDeleted();
      } catch (error) {
        // The sheet stays, for another try.
        showToast(errorText(error, 'Could not delete your highlight'));
      }
    });
  return (
    <Sheet open={open} onClose={onClose}>
      <SheetGroup>
        <SheetRow icon="edit" title="Edit highlight" onPress={edit} />
      </SheetGroup>
      <SheetGroup>
        <SheetRow icon="trash" title="Delete highlight" danger onPress={() => void remove()} />
      </SheetGroup>
    </Sheet>
  );
}
