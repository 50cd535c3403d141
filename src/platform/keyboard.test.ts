import type { TextInput } from 'react-native';
import { expect, test, vi } from 'vitest';
import type * as Keyboard from './keyboard';

vi.mock('react-native-keyboard-controller', () => ({ KeyboardEvents: { addListener: () => undefined } }));

test('a field on the phone takes each text, whatever was typed since the last one', async () => {
  const { setInputText } = (await import('./keyboard.ts' as string)) as typeof Keyboard;
  // As the phone does it: a text that it was told before changes nothing.
  const field = { told: '', text: '' };
  const input = {
    setNativeProps({ text }: { text: string }) {
      if (text !== field.told) Object.assign(field, { told: text, text });
    },
  } as unknown as TextInput;

  for (const text of ['', '', 'Not sent', 'Not sent', 'Not sent ', '']) {
    field.text = 'Typed meanwhile';
    setInputText(input, text);
    expect(field.text).toBe(text);
  }
});
