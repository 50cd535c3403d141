import { Confirm } from '#/components/overlay/Confirm';
import { FeedEditor } from './FeedEditor';
import type { FeedKind } from './feedInfo';
import { FeedMenu } from './FeedMenu';
import type { useCustomFeeds } from './useCustomFeeds';

interface Props {
  feeds: ReturnType<typeof useCustomFeeds>;
  kind: FeedKind;
  /** What the user should know before a feed is deleted. */
  beforeDelete: string;
  question?: string;
}

/** What opens to make, change and delete feeds of one's own. */
export function FeedDialogs({ feeds, kind, beforeDelete, question }: Props) {
  const { topics, maxTopics, editing, menuOf, deleting, busy, error } = feeds.shown;
  return (
    <>
      <FeedEditor
        open={editing !== null}
        feed={editing?.feed}
        genres={topics}
        maxGenres={maxTopics}
        onClose={feeds.closeEditor}
        onSave={feeds.save}
        busy={busy}
        error={error}
        kind={kind}
        question={question}
      />
      <FeedMenu
        feed={menuOf}
        onClose={feeds.closeMenu}
        onRename={feeds.rename}
        onGenres={() => menuOf && feeds.openEditor(menuOf)}
        onDelete={() => menuOf && feeds.askToDelete(menuOf)}
        busy={busy}
        error={error}
      />
      <Confirm
        open={deleting !== null}
        title="Delete this feed?"
        message={beforeDelete}
        confirmLabel="Delete"
        destructive
        onConfirm={feeds.remove}
        onCancel={() => feeds.askToDelete(null)}
      />
    </>
  );
}
