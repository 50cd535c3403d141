import { useEffect } from 'react';
import { warmSeal } from '#/crypto/directory';
import { me } from '#/crypto/state';
import { warmEphemerals } from '#/crypto/wrap';
import { reportTiming } from '#/lib/sendTiming';
import { activity } from '#/platform/appState';

const KEYS_AFTER_MS = 900;
const KEYS_EVERY_MS = 8_000;
const BEAT_MS = 250;
const STALL_MS = 900;

/** While a chat is open, its keys are at hand for the next message, and the server hears of stalls. */
export function useUpkeep(open: boolean, token: string, peerId: string | undefined): void {
  useEffect(() => {
    if (!open) return undefined;
    const warm = () => {
      // Nobody writes in a chat that is out of sight.
      if (activity() !== 'active') return;
      if (peerId) void warmSeal([me(), peerId].filter((id) => id !== undefined)).catch(() => undefined);
      else warmEphemerals();
    };
    const first = setTimeout(warm, KEYS_AFTER_MS);
    const next = setInterval(warm, KEYS_EVERY_MS);
    return () => {
      clearTimeout(first);
      clearInterval(next);
    };
  }, [open, peerId]);

  useEffect(() => {
    if (!open) return undefined;
    const openedAt = Date.now();
    let last = openedAt;
    const beat = setInterval(() => {
      const now = Date.now();
      const gap = now - last - BEAT_MS;
      last = now;
      const openFor = Math.round((now - openedAt) / 1000);
      if (gap > STALL_MS) reportTiming(token, 'jsstall', { gap: Math.round(gap), openFor });
    }, BEAT_MS);
    return () => clearInterval(beat);
  }, [open, token]);
}
