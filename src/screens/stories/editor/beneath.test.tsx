// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useInSight } from '#/components/page/inSight';
import { PageFrame } from '#/screens/shell/PageFrame';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, bottom: 0, left: 0, right: 0 }),
}));

test('what is made falls silent beneath a page that opens over it', async () => {
  const heard: boolean[] = [];
  function Video() {
    heard.push(useInSight());
    return null;
  }
  const root = createRoot(document.createElement('div'));
  const draw = (chat: boolean) =>
    act(async () =>
      root.render(
        <>
          <PageFrame open level={44} onClose={() => undefined}>
            <Video />
          </PageFrame>
          <PageFrame open={chat} level={60} onClose={() => undefined}>
            {null}
          </PageFrame>
        </>,
      ),
    );
  for (const chat of [false, true, false]) {
    await draw(chat);
    expect(heard.at(-1)).toBe(!chat);
  }
  act(() => root.unmount());
});
