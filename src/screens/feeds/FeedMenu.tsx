import { useState } from 'react';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import type { CustomFeed } from '#/contract/feeds';
import { isLedAway } from '#/lib/overlayCount';
import { FeedEditor } from './FeedEditor';

interface Props {
  /** None: closed. */
  feed: CustomFeed | null;
  onClose: () => void;
  /** May answer whether the feed has the new name. */
  onRename: (name: string) => Promise<boolean> | void;
  onGenres: () => void;
  onDelete: () => void;
  busy?: boolean;
  error?: string;
}

/** What can be done with a feed of one's own. */
export function FeedMenu({ feed, onClose, onRename, onGenres, onDelete, busy, error }: Props) {
  const [renames, setRenames] = useState(false);
  const [last, setLast] = useState(feed);
  // A closing sheet keeps its title.
  const [title, setTitle] = useState('');
  if (feed !== last) {
    setLast(feed);
    setRenames(false);
    if (feed) setTitle(feed.name);
  }
  return (
    <>
      <Sheet open={feed !== null && !renames} onClose={onClose} title={title}>
        <SheetGroup>
          <SheetRow icon="text" title="Rename" onPress={() => setRenames(true)} />
          <SheetRow icon="edit" title="Edit topics" onPress={onGenres} />
        </SheetGroup>
        <SheetGroup>
          <SheetRow icon="trash" title="Delete feed" danger onPress={onDelete} />
        </SheetGroup>
      </Sheet>
      <FeedEditor
        open={feed !== null && renames}
        mode="rename"
        feed={feed}
        genres={[]}
        // The menu is there again, but not over a page that the user is led to.
        onClose={() => (isLedAway() ? onClose() : setRenames(false))}
        onSave={({ name }) => onRename(name)}
        busy={busy}
        error={renames ? error : ''}
      />
    </>
  );
}
