import { useState } from 'react';
import { Confirm } from '#/components/overlay/Confirm';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useLast } from '#/components/useLast';
import { clearChat, leaveGroup, removeChat, setCallsMuted, setMuted, setPinned } from './chatActs';
import { isGroup, titleOf, type ChatLine } from './chatRows';
import { toggleGroupPin } from './groupPins';

interface Props {
  /** null while it is closed. */
  line: ChatLine | null;
  token: string;
  onClose: () => void;
}

const CLEARS = {
  title: 'Clear this chat?',
  message:
    'All the messages are removed from your side. The chat stays in your list, and the other person keeps their copy.',
  confirmLabel: 'Clear',
};
const LEAVES = {
  title: 'Leave this group?',
  message: 'You will stop getting its messages.',
  confirmLabel: 'Leave',
};
const DELETES = {
  title: 'Delete this chat?',
  message: 'The conversation is removed from your list. It comes back if either of you sends a new message.',
  confirmLabel: 'Delete',
};

/** What a long press on a chat offers. */
export function ChatMenu({ line, token, onClose }: Props) {
  // While it closes it shows what it was opened for.
  const shown = useLast(line);
  const [asks, setAsks] = useState<'remove' | 'clear' | null>(null);
  if (!line && asks) setAsks(null);
  if (!shown) return null;

  const { chat, pinned } = shown;
  const group = isGroup(chat);
  const mutes = chat.muted_msgs;
  const act = (run: () => unknown) => () => {
    void run();
    onClose();
  };
  return (
    <>
      <Sheet open={line !== null && asks === null} onClose={onClose} title={titleOf(chat)}>
        <SheetGroup>
          <SheetRow
            icon="pin"
            title={pinned ? 'Unpin' : 'Pin'}
            onPress={act(() => (group ? toggleGroupPin(chat.group_id) : setPinned(token, chat, !pinned)))}
          />
          <SheetRow
            icon="bell-off"
            title={mutes ? 'Unmute notifications' : 'Mute notifications'}
            onPress={act(() => setMuted(token, chat, !mutes))}
          />
          {!group && (
            <SheetRow
              icon="phone"
              title={chat.muted_calls ? 'Unmute calls' : 'Mute calls (audio & video)'}
              onPress={act(() => setCallsMuted(token, chat, !chat.muted_calls))}
            />
          )}
        </SheetGroup>
        <SheetGroup>
          <SheetRow
            icon={group ? 'logout' : 'trash'}
            title={group ? 'Leave group' : 'Delete chat'}
            danger
            onPress={() => setAsks('remove')}
          />
          <SheetRow icon="brush" title="Clear chat" danger onPress={() => setAsks('clear')} />
        </SheetGroup>
      </Sheet>
      <Confirm
        open={line !== null && asks !== null}
        destructive
        {...(asks === 'clear' ? CLEARS : group ? LEAVES : DELETES)}
        onCancel={() => setAsks(null)}
        onConfirm={act(() => {
          if (asks === 'clear') return clearChat(token, chat);
          return group ? leaveGroup(token, chat) : removeChat(token, chat);
        })}
      />
    </>
  );
}
