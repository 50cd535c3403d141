import { useEffect, useState } from 'react';
import type { AuthClient } from '#/authClient';
import { useFreeName } from '#/lib/useFreeName';
import { useWriting } from '#/lib/useWriting';

interface ChangeStatus {
  remaining: number;
  next_available_at: number | null;
}

/** Changes within five days; the server has the last word. */
const CHANGES = 3;
const SHORTEST = 3;

/**
 * The username as it is typed: whether it is free, and how often it may still change. `stays`: whether it is kept when its
 * author closes the page.
 */
export function useUsername(
  client: AuthClient,
  token: string,
  first: string,
  open: boolean,
  stays?: () => boolean,
) {
  const [saved, setSaved] = useState(first);
  /** null as long as it is the saved one. */
  const [typed, write] = useWriting<string | null>(open, `username ${token}`, null, stays);
  const text = typed ?? saved;
  const [status, setStatus] = useState<ChangeStatus | null>(null);
  const name = text.trim().toLowerCase();
  const isNew = name !== saved;
  const [known, setKnown] = useState(first);
  if (first !== known) {
    // The username was changed on another phone: saving the old one from here would change it back.
    setKnown(first);
    setSaved(first);
  }

  useEffect(() => {
    if (!open) return undefined;
    let shown = true;
    client.usernameChangeStatus(token).then(
      (reply) => shown && setStatus(reply),
      () => shown && setStatus(null),
    );
    return () => {
      shown = false;
    };
  }, [client, token, saved, open]);

  const asked = isNew && name.length >= SHORTEST;
  const free = useFreeName(client, name, open && asked);
  return {
    text,
    type(next: string) {
      const allowed = next.toLowerCase().replace(/[^a-z0-9._]/g, '');
      write(allowed === saved ? null : allowed);
    },
    name,
    isNew,
    isFree: asked && free === true,
    saved,
    /** The server has this one now, whatever stands in the field. */
    setSaved(next: string) {
      setSaved(next);
      write(null);
    },
    locked: status?.remaining === 0,
    hint: isNew ? (asked ? availability(free) : '') : status ? changesLeft(status) : '',
  };
}

function availability(free: boolean | null | undefined): string {
  if (free === undefined) return 'Checking…';
  return free === null ? '' : free ? 'Available' : 'Already taken';
}

export function changesLeft({ remaining, next_available_at: next }: ChangeStatus, now = Date.now()): string {
  if (remaining > 0) return `${remaining} of ${CHANGES} changes left in the next 5 days`;
  const minutes = Math.max(1, Math.floor(((next ?? 0) * 1000 - now) / 60_000));
  const [days, hours] = [Math.floor(minutes / 1440), Math.floor((minutes % 1440) / 60)];
  const rest = `${Math.max(1, minutes % 60)}m`;
  const wait = days > 0 ? `${days}d ${hours}h` : hours > 0 ? `${hours}h ${rest}` : rest;
  return `No changes left — next one available in ${wait}`;
}
