import { useState } from 'react';
import { Confirm } from '#/components/overlay/Confirm';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useShown } from '#/components/useShown';
import { serverAddress } from '#/config';
import type { StoryItem } from '#/contract/stories';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { share } from '#/platform/share';
import { social } from '#/social';

interface Props {
  open: boolean;
  onClose: () => void;
  /** A story of the signed-in user. */
  story: StoryItem;
  token: string;
  onAddToHighlight?: (story: StoryItem) => void;
  onDeleted?: (storyId: string) => void;
  onChanged?: () => void;
  onCommentsOffChanged: (storyId: string, off: boolean) => void;
}

/** What the author can do with a story. */
export function StoryMenuSheet(props: Props) {
  const { open, onClose, story, token, onAddToHighlight, onDeleted, onChanged, onCommentsOffChanged } = props;
  const [asks, setAsks] = useState(false);
  const [busy, setBusy] = useState(false);
  const off = story.comments_off;
  const isShown = useShown(open);
  // By the time of an answer something else may be open over the story.
  const closeLate = () => isShown.current && onClose();

  async function switchComments() {
    setBusy(true);
    try {
      const reply = await social.storyCommentsToggle(token, story.id, !off);
      const isOff = typeof reply.comments_off === 'boolean' ? reply.comments_off : !off;
      onCommentsOffChanged(story.id, isOff);
      showToast(isOff ? 'Commenting turned off' : 'Commenting turned on');
      onChanged?.();
    } catch {
      showToast('Could not change commenting');
    }
    setBusy(false);
    closeLate();
  }

  async function remove() {
    setAsks(false);
    onClose();
    setBusy(true);
    await social.deleteStory(token, story.id).then(
      () => onDeleted?.(story.id),
      // Told over all pages: the viewer may have closed by itself, as if the story were deleted.
      (error: unknown) => showToast(errorText(error, 'Could not delete your story')),
    );
    setBusy(false);
  }

  const row = (act: () => void) => () => !busy && act();
  return (
    <>
      <Sheet open={open && !asks} onClose={onClose}>
        <SheetGroup>
          <SheetRow
            icon="plus"
            title="Add to highlight"
            onPress={row(() => {
              onClose();
              onAddToHighlight?.(story);
            })}
          />
          {/* The menu closes only after sharing: in a browser nothing else keeps the story waiting meanwhile. */}
          <SheetRow
            icon="send"
            title="Share to…"
            onPress={row(() => void shareStory(story).then(closeLate))}
          />
          <SheetRow
            icon={off ? 'comment' : 'bell-off'}
            title={off ? 'Turn on commenting' : 'Turn off commenting'}
            onPress={row(() => void switchComments())}
          />
        </SheetGroup>
        <SheetGroup>
          <SheetRow icon="trash" title="Delete" danger onPress={row(() => setAsks(true))} />
        </SheetGroup>
      </Sheet>
      <Confirm
        open={open && asks}
        title="Delete this story?"
        message="This can't be undone."
        confirmLabel="Delete"
        destructive
        onCancel={() => {
          setAsks(false);
          onClose();
        }}
        onConfirm={() => void remove()}
      />
    </>
  );
}

/** The link is public and carries no key: whoever follows it is led to the app. */
async function shareStory({ media_id }: StoryItem): Promise<void> {
  const link = media_id ? serverAddress(`/media/${media_id}`) : '';
  await share({ message: 'Check out my story on Kivo', link }).catch(() => false);
}
