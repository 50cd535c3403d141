import { activity, onActivity } from '#/platform/appState';
import { written } from '#/shared/written';
import { isWithin } from '../../isWithin';
import type { ChatCore } from './core';

const IDLE_MS = 450;
const AGAIN_MS = 2_000;

/** Tells the others that the user types, and that it is over. */
export function createTypingOut<Head>({ adapter, shown }: ChatCore<Head>) {
  const { typesInOrder } = adapter.rules;
  let toldAt = 0;
  let idle: ReturnType<typeof setTimeout> | undefined;
  /** What is told after the signal on its way: of all that came meanwhile the last alone counts. */
  let next: boolean | null = null;
  let telling = false;

  const send = (stops: boolean) => adapter.typing(stops, shown.get().head)?.catch(() => undefined);

  async function tell(stops: boolean): Promise<void> {
    if (!typesInOrder) return void send(stops);
    next = stops;
    if (telling) return;
    telling = true;
    for (let now: boolean | null = next; now !== null; now = next) {
      next = null;
      await send(now);
    }
    telling = false;
  }

  function stop(): void {
    clearTimeout(idle);
    if (toldAt === 0) return;
    toldAt = 0;
    void tell(true);
  }

  function typed(text: string): void {
    if (written(text) === '') return stop();
    clearTimeout(idle);
    idle = setTimeout(stop, IDLE_MS);
    if (isWithin(AGAIN_MS, toldAt)) return;
    toldAt = Date.now();
    void tell(false);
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
