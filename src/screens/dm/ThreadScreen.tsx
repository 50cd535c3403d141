import { useState } from 'react';
import { Panel } from '#/components/page/Panel';
import { useLast } from '#/components/useLast';
import type { Convo } from '#/lib/chat/convo';
import { Thread, type ThreadProps } from './Thread';

interface Props extends ThreadProps {
  /** The conversation on show; null keeps the page closed. */
  convo: Convo | null;
}

/** The conversation with one person. */
export function ThreadScreen({ convo, ...rest }: Props) {
  // While the page slides out it shows what it was opened for.
  const shown = useLast(convo);
  const { covered = false } = rest;
  // The chat that a banner led away from stays until the next one has come over it, unless a page covered it: the next
  // one comes over that page, and this one would come with it.
  const [held, setHeld] = useState<{ shown?: Convo; before?: Convo; covered: boolean }>({ shown, covered });
  if (shown !== held.shown || covered !== held.covered) {
    const isAnother = shown?.user.user_id !== held.shown?.user.user_id;
    const before = held.covered ? undefined : held.shown;
    setHeld({ shown, covered, before: isAnother ? before : held.before });
  }
  const page = (chat: Convo, open: boolean) => (
    <Panel key={chat.user.user_id} open={open} onBack={rest.onClose} noHeaderSpace calm gpu>
      <Thread {...rest} convo={chat} open={open} />
    </Panel>
  );
  return (
    <>
      {held.before && page(held.before, false)}
      {shown && page(shown, convo !== null)}
    </>
  );
}
