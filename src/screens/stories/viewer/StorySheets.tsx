import { Confirm } from '#/components/overlay/Confirm';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import type { StoryItem } from '#/contract/stories';
import { ActivitySheet } from './ActivitySheet';
import { StoryCommentsSheet } from './StoryCommentsSheet';
import { StoryMenuSheet } from './StoryMenuSheet';
import type { OnShowProps } from './StoryPlayer';

/** What opens over a story, which waits meanwhile. "more" and "remove" belong to highlights. */
export type StorySheet = 'menu' | 'activity' | 'comments' | 'more' | 'remove';

interface Props extends OnShowProps {
  /** With the choice about comments that holds now. */
  story: StoryItem;
  sheet: StorySheet | null;
  onSheet: (sheet: StorySheet | null) => void;
  onCommentsOff: (storyId: string, off: boolean) => void;
}

export function StorySheets(props: Props) {
  const { highlight, mine, token, item, story, sheet, onSheet } = props;
  const close = () => onSheet(null);
  if (highlight && !mine) return null;
  if (highlight)
    return (
      <>
        <ActivitySheet
          open={sheet === 'activity'}
          onClose={close}
          token={token}
          storyId={item.story_id ?? ''}
        />
        <HighlightMoreSheet
          open={sheet === 'more'}
          onClose={close}
          onEdit={() => props.onEdit?.()}
          onRemove={() => onSheet('remove')}
        />
        <Confirm
          open={sheet === 'remove'}
          title="Remove from highlight?"
          message="This story will be taken out of the highlight."
          confirmLabel="Remove"
          destructive
          onCancel={close}
          onConfirm={() => {
            close();
            props.onRemoveItem?.(item.id);
          }}
        />
      </>
    );
  return (
    <>
      <StoryCommentsSheet
        open={sheet === 'comments'}
        onClose={close}
        token={token}
        storyId={item.id}
        onOpenUser={props.onOpenUser}
      />
      {mine && (
        <>
          <StoryMenuSheet
            open={sheet === 'menu'}
            onClose={close}
            story={story}
            token={token}
            onAddToHighlight={props.onAddToHighlight}
            onDeleted={props.onDeleted}
            onChanged={props.onChanged}
            onCommentsOffChanged={props.onCommentsOff}
          />
          <ActivitySheet
            open={sheet === 'activity'}
            onClose={close}
            token={token}
            storyId={item.id}
            onOpenUser={props.onOpenUser}
          />
        </>
      )}
    </>
  );
}

interface MoreProps {
  open: boolean;
  onClose: () => void;
  onEdit: () => void;
  onRemove: () => void;
}

function HighlightMoreSheet({ open, onClose, onEdit, onRemove }: MoreProps) {
  const choose = (act: () => void) => () => {
    onClose();
    act();
  };
  return (
    <Sheet open={open} onClose={onClose}>
      <SheetGroup>
        <SheetRow icon="edit" title="Edit highlight" onPress={choose(onEdit)} />
      </SheetGroup>
      <SheetGroup>
        <SheetRow icon="trash" title="Remove from highlight" danger onPress={choose(onRemove)} />
      </SheetGroup>
    </Sheet>
  );
}
