import { ReactionBar, type MessageShot } from '#/components/chat/ReactionBar';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useLast } from '#/components/useLast';
import type { AlbumRow } from '#/lib/chat/albums';
import { showToast } from '#/lib/toastBus';
import { copyText } from '#/platform/clipboard';
import { parseGif } from '#/shared/gifToken';

interface Props {
  /** The message that is held; null while nothing is open. */
  shot: MessageShot | null;
  onClose: () => void;
  onReply: (row: AlbumRow) => void;
  onUnsend: (row: AlbumRow) => void;
  onReact: (row: AlbumRow, emoji: string) => void;
}

/** What can be done with a message, and quick reactions beside it. */
export function MessageMenu({ shot, onClose, onReply, onUnsend, onReact }: Props) {
  // While it closes it shows what it was opened for.
  const shown = useLast(shot);
  if (!shown) return null;

  const { row } = shown;
  const mine = row.from === 'me';
  /** A message that isn't sent can only be given up: nobody else has it. */
  const isSent = !row.state;
  const copies = row.kind === 'text' && !parseGif(row.text);
  const act = (run: () => unknown) => () => {
    onClose();
    run();
  };
  return (
    <>
      <Sheet open={shot !== null} onClose={onClose} title="Message">
        {(isSent || copies) && (
          <SheetGroup>
            {isSent && <SheetRow icon="reply" title="Reply" onPress={act(() => onReply(row))} />}
            {copies && (
              <SheetRow
                icon="copy"
                title="Copy"
                onPress={act(() => void copyText(row.text).catch(() => showToast('Could not copy the text')))}
              />
            )}
          </SheetGroup>
        )}
        {mine && (
          <SheetGroup>
            <SheetRow icon="trash" title="Unsend for everyone" danger onPress={act(() => onUnsend(row))} />
          </SheetGroup>
        )}
      </Sheet>
      <ReactionBar
        shot={isSent ? shot : null}
        menu={{ rows: 1 + Number(copies) + Number(mine), groups: mine ? 2 : 1 }}
        onPick={(picked, emoji) => {
          onClose();
          onReact(picked, emoji);
        }}
        onClose={onClose}
        onTyping={onClose}
      />
    </>
  );
}
