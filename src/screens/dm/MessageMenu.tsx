import { ReactionBar, type MessageShot } from '#/components/chat/ReactionBar';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useLast } from '#/components/useLast';
import type { MessageKind } from '#/contract/chat';
import { membersOf, type AlbumRow } from '#/lib/chat/albums';
import type { DirectChat } from '#/lib/chat/conversation/types';
import { showToast } from '#/lib/toastBus';
import { copyText } from '#/platform/clipboard';
import { openReport } from '../moderation/report/openReport';

interface Props {
  chat: DirectChat;
  /** The message that is held; null while nothing is open. */
  shot: MessageShot | null;
  onClose: () => void;
}

/** Messages that nobody can react to. */
const SERVICE = new Set<MessageKind>(['call', 'nickname', 'theme', 'system']);
/** Messages that the server wrote: nobody takes them back. */
const WRITTEN_BY_SERVER = new Set<MessageKind>(['nickname', 'theme', 'system']);

function report(row: AlbumRow): void {
  const [messageId, ...albumIds] = membersOf(row).map(({ id }) => id);
  openReport({ messageId, albumIds });
}

/** What can be done with a message, and quick reactions beside it. */
export function MessageMenu({ chat, shot, onClose }: Props) {
  // While it closes it shows what it was opened for.
  const shown = useLast(shot);
  if (!shown) return null;

  const { row } = shown;
  const mine = row.from === 'me';
  const isText = row.kind === 'text';
  const isKnown = !row.id.startsWith('tmp');
  const reacts = !row.unsent && !SERVICE.has(row.kind);
  const act = (run: () => unknown) => () => {
    onClose();
    run();
  };
  return (
    <>
      <Sheet open={shot !== null} onClose={onClose} title="Message">
        <SheetGroup>
          <SheetRow icon="reply" title="Reply" onPress={act(() => chat.reply(row))} />
          {mine && isText && isKnown && (
            <SheetRow icon="edit" title="Edit" onPress={act(() => chat.edit(row))} />
          )}
          {isText && (
            <SheetRow
              icon="copy"
              title="Copy"
              onPress={act(() => void copyText(row.text).catch(() => showToast('Could not copy the text')))}
            />
          )}
          <SheetRow icon="trash" title="Delete for me" onPress={act(() => chat.hide(row))} />
        </SheetGroup>
        {mine && !WRITTEN_BY_SERVER.has(row.kind) && (
          <SheetGroup>
            <SheetRow icon="close" title="Unsend" danger onPress={act(() => chat.unsend(row))} />
          </SheetGroup>
        )}
        {!mine && (
          <SheetGroup>
            <SheetRow icon="flag" title="Report" danger onPress={act(() => report(row))} />
          </SheetGroup>
        )}
      </Sheet>
      <ReactionBar
        shot={reacts ? shot : null}
        menu={{ rows: isText ? (mine ? 5 : 4) : 3, groups: 2 }}
        onPick={(picked, emoji) => {
          onClose();
          chat.react(picked, emoji);
        }}
        onClose={onClose}
        onTyping={onClose}
      />
    </>
  );
}
