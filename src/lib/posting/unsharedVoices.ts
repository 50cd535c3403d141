import { accountInForce } from '../accountInForce';
import { raiseAlert } from '../appAlert';
import { onServerBack } from '../serverBack';
import { createStore } from '../store';
import { onAccountLeft, type Publication } from './publication';

/** A voice that failed after its composer had gone. */
export interface UnsharedVoice {
  owner: string;
  error: string;
  /** Whether its author wants it sent again; otherwise it is given up. */
  answer: (again: boolean) => void;
  /** Whether only the server's answer was lost. Sent again, the voice stays the one that is out. */
  hasArrived: () => Promise<boolean>;
}

/** They stand on their authors' home until they are sent or discarded there. */
export const unsharedVoices = createStore<readonly UnsharedVoice[]>([]);

onAccountLeft((left) => {
  for (const { owner, answer } of unsharedVoices.get()) if (owner === left) answer(false);
});

onServerBack(() => {
  for (const { answer, hasArrived } of unsharedVoices.get())
    hasArrived().then(
      (isOut) => isOut && answer(true),
      () => undefined,
    );
});

/** Asks the author, on their home and, while their account is in force, here. "Not now" leaves it to their home. */
export function wantsAgain(owner: string, error: string, { hasArrived }: Publication): Promise<boolean> {
  return new Promise((decide) => {
    let isPutOff = false;
    let closeAlert = () => {};
    function ask() {
      closeAlert();
      if (isPutOff || accountInForce.get() !== owner) return;
      closeAlert = raiseAlert('Voice post not shared', error, [
        { text: 'Not now', style: 'cancel', onPress: () => (isPutOff = true) },
        { text: 'Try again', onPress: () => voice.answer(true) },
      ]);
    }
    const stopAsking = accountInForce.subscribe(ask);
    const voice: UnsharedVoice = {
      owner,
      error,
      hasArrived,
      answer(again) {
        stopAsking();
        closeAlert();
        unsharedVoices.set((held) => held.filter((each) => each !== voice));
        decide(again);
      },
    };
    ask();
    unsharedVoices.set((held) => [...held, voice]);
  });
}
