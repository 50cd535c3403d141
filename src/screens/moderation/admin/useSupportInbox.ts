import { useRef, useState } from 'react';
import type { AdminSupportTicket } from '#/contract/admin';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
import { useWriting } from '#/lib/useWriting';
import { written } from '#/shared/written';
import { social } from '#/social';

type Box = AdminSupportTicket['status'];

/** Drafts of answers are kept when the console closes. */
const stays = () => true;

/** What people wrote to the support team. */
export function useSupportInbox(
  open: boolean,
  token: string,
  reloadCounts: () => void,
  setError: (text: string) => void,
  sayFailed: (text: string) => void,
) {
  const [box, setBox] = useState<Box>('pending');
  const [tickets, setTickets] = useState<AdminSupportTicket[] | null>(null);
  /** Why the messages aren't there. Not the console's own text, which the next load of anything removes. */
  const [failure, setFailure] = useState('');
  const [drafts, setDrafts] = useWriting<Readonly<Record<string, string>>>(
    open,
    `support answers ${token}`,
    {},
    stays,
  );
  const { busy, run } = useAction();
  const inForce = useRef<Box>('pending');
  /** Counts the loads: an older answer would bring back what was dealt with since. */
  const loads = useRef(0);

  async function load() {
    if (!token) return;
    setError('');
    const mine = ++loads.current;
    const isCurrent = () => mine === loads.current;
    try {
      const { tickets: now = [] } = await social.adminSupport(token, inForce.current);
      if (!isCurrent()) return;
      setTickets(now);
      setFailure('');
      // Nobody comes back to an answer that a colleague has given meanwhile: it would keep updates waiting.
      if (inForce.current === 'pending')
        setDrafts((held) =>
          Object.fromEntries(Object.entries(held).filter(([id]) => now.some((ticket) => ticket.id === id))),
        );
    } catch (reason) {
      if (!isCurrent()) return;
      const text = errorText(reason, 'Could not load messages');
      setError(text);
      setFailure(text);
      setTickets([]);
    }
    reloadCounts();
  }
  function choose(next: Box) {
    inForce.current = next;
    setBox(next);
    setTickets(null);
    void load();
  }
  const draft = (id: string, text: string) =>
    setDrafts(({ [id]: _, ...others }) => (text ? { ...others, [id]: text } : others));

  return {
    box,
    tickets,
    failure,
    drafts,
    busy,
    draft,
    choose,
    load: () => void load(),
    async reply(id: string) {
      const text = written(drafts[id] ?? '');
      if (!text) return;
      await run(async () => {
        setError('');
        try {
          await social.adminSupportReply(token, id, text);
          showToast('Reply sent');
          draft(id, '');
          void load();
        } catch (failure) {
          sayFailed(errorText(failure, 'Could not send'));
        }
      });
    },
    async remove(id: string) {
      try {
        await social.adminSupportDelete(token, id);
        showToast('Deleted');
        draft(id, '');
        void load();
      } catch (failure) {
        sayFailed(errorText(failure, 'Could not delete'));
      }
    },
  };
}

export type SupportInbox = ReturnType<typeof useSupportInbox>;
