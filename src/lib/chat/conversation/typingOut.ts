import { activity, onActivity } from '#/platform/appState';
import { isWithin } from '../../isWithin';
import type { ChatCore } from './core';

const IDLE_MS = 450;
const AGAIN_MS = 2_000;

/** Tells the others that the user types, and that it is over. */
export function createTypingOut<Head>({ adapter, shown }: ChatCore<Head>) {
  const { typesInOrder } = adapter.rules;
  let toldAt = 0;
  let idle: ReturnType<typeof setTimeout> | undefined;
  let turn: Promise<unknown> = Promise.resolve();

  function tell(stops: boolean): void {
    const { head } = shown.get();
    const send = () => adapter.typing(stops, head)?.catch(() => undefined);
    if (typesInOrder) turn = turn.then(send);
    else void send();
  }

  function stop(): void {
    clearTimeout(idle);
    if (toldAt === 0) return;
    toldAt = 0;
    tell(true);
  }

  function typed(text: string): void {
    if (text.trim() === '') return stop();
    clearTimeout(idle);
    idle = setTimeout(stop, IDLE_MS);
    if (isWithin(AGAIN_MS, toldAt)) return;
    toldAt = Date.now();
    tell(false);
  }

  /** While the chat is open. */
  function open(): () => void {
    if (!typesInOrder) return () => undefined;
    const end = onActivity(() => activity() !== 'active' && stop());
    return () => {
      end();
      stop();
    };
  }

  return { typed, stop, open };
}
