// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { createStore } from '#/lib/store';
import { Composer } from './Composer';
import { ChatCoveredContext } from './covered';

const pressed = vi.hoisted(() => new Map<string, () => void>());
vi.mock('../Touchable', () => ({
  Touchable: ({ label, onPressIn }: { label: string; onPressIn: () => void }) =>
    void pressed.set(label, onPressIn),
}));
vi.mock('../icons/Icon', () => ({ Icon: () => null }));
vi.mock('../IconButton', () => ({ IconButton: () => null }));
vi.mock('./PickLimitNotice', () => ({ PickLimitNotice: () => null }));
vi.mock('./colors', async () => ({
  ChatLookContext: (await import('react')).createContext({ ink: null }),
  useChatColors: () => ({}),
}));
vi.mock('#/platform/keyboard', () => ({
  keyboardsEcho: true,
  setInputText: (field: HTMLTextAreaElement, text: string) => void (field.value = text),
}));
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0 }) }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('what a keyboard puts back after a message was sent goes, but not what the chat puts there', () => {
  let typed = '';
  const store = createStore({ field: { text: '', change: 0 } });
  const chat = {
    ...store,
    type: (text: string) => void (typed = text),
    typed: () => typed,
    excess: () => 0,
    send: () => void (typed = ''),
    fieldFocused: () => undefined,
  };
  const page = document.createElement('div');
  const root = createRoot(page);
  const nothing = () => undefined;
  act(() =>
    root.render(
      <Composer chat={chat as never} ground="#000" onAttach={nothing} onMic={nothing} onSend={nothing} />,
    ),
  );
  const field = page.querySelector('textarea')!;
  const write = (text: string) =>
    act(() => {
      Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')!.set!.call(field, text);
      field.dispatchEvent(new Event('input', { bubbles: true }));
    });
  const send = () => act(() => pressed.get('Send')!());

  write('At six');
  send();
  write('At sixO');
  expect(typed).toBe('O');

  write('At six');
  send();
  // "Edit" on that message.
  typed = 'At six';
  act(() => store.set({ field: { text: typed, change: 1 } }));
  write('At six sharp');
  expect(typed).toBe('At six sharp');
  // Two keys came together: the chat has seen the second one before the field is written.
  typed = 'At six sharp!!';
  act(() => store.set({ field: { text: 'At six sharp!', change: 2 } }));
  expect(field.value).toBe('At six sharp!!');
  act(() => root.unmount());
});

test('a text that comes back beneath another page leaves the keyboard down', () => {
  const store = createStore({ field: { text: '', change: 0 } });
  const chat = { ...store, typed: () => store.get().field.text, excess: () => 0 };
  const page = document.createElement('div');
  const root = createRoot(page);
  const nothing = () => undefined;
  const opensKeyboard = (isBeneath: boolean, change: number) => {
    act(() =>
      root.render(
        <ChatCoveredContext value={isBeneath}>
          <Composer chat={chat as never} ground="#000" onAttach={nothing} onMic={nothing} onSend={nothing} />
        </ChatCoveredContext>,
      ),
    );
    const focus = vi.spyOn(page.querySelector('textarea')!, 'focus');
    act(() => store.set({ field: { text: 'At six', change } }));
    return focus.mock.calls.length > 0;
  };
  expect([opensKeyboard(true, 1), opensKeyboard(false, 2)]).toEqual([false, true]);
  act(() => root.unmount());
});
