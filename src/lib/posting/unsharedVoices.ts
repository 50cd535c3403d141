import { Alert } from '../appAlert';
import { createStore } from '../store';
import { onAccountLeft } from './publication';

/** A voice that failed after its composer had gone. */
export interface UnsharedVoice {
  owner: string;
  error: string;
  /** Whether its author wants it sent again; otherwise it is given up. */
  answer: (again: boolean) => void;
}

/** They stand on their authors' home until they are answered: an alert may go without an answer. */
export const unsharedVoices = createStore<readonly UnsharedVoice[]>([]);

onAccountLeft((left) => {
  for (const { owner, answer } of unsharedVoices.get()) if (owner === left) answer(false);
});

export function wantsAgain(owner: string, error: string): Promise<boolean> {
  return new Promise((decide) => {
    const voice: UnsharedVoice = {
      owner,
      error,
      answer(again) {
        unsharedVoices.set((held) => held.filter((each) => each !== voice));
        decide(again);
      },
    };
    unsharedVoices.set((held) => [...held, voice]);
    Alert.alert('Voice post not shared', error, [
      { text: 'Not now', style: 'cancel', onPress: () => voice.answer(false) },
      { text: 'Try again', onPress: () => voice.answer(true) },
    ]);
  });
}
