// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { beforeEach, expect, test, vi } from 'vitest';
import { AppAlertHost } from '#/components/overlay/AppAlertHost';
import { AppModal } from '#/components/overlay/AppModal';
import { Guarded } from '#/components/overlay/Guarded';
import { OnTop } from '#/components/overlay/OnTop';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { Panel } from '#/components/page/Panel';
import { useCoveredWithin, useInnerPage } from '#/components/page/openPages';
import { Alert, dismissAppAlert } from '#/lib/appAlert';
import { LEVELS } from '#/lib/levels';
import { leadElsewhere } from '#/lib/overlayCount';
import { pressBack } from '#/platform/backStack';
import { EB } from './EB';
import { PageFrame } from './PageFrame';

vi.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, bottom: 0, left: 0, right: 0 }),
}));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let page: HTMLElement;
let root: Root;
const draw = (node: ReactNode) => act(async () => root.render(<OverlayHost>{node}</OverlayHost>));
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const reachable = () =>
  Array.from(page.querySelectorAll('button'))
    .filter((it) => !it.closest('[inert]'))
    .map((it) => it.textContent);
function Broken(): ReactNode {
  throw new Error('broken');
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  page = document.body.appendChild(document.createElement('div'));
  root = createRoot(page, { onCaughtError: () => undefined });
  return async () => {
    await act(async () => root.unmount());
    page.remove();
    vi.useRealTimers();
    vi.restoreAllMocks();
  };
});

test('an error in a modal, also in one inside it, goes to the page that opened it, which can be closed', async () => {
  const close = vi.fn();
  const modal = (inside: ReactNode) => (
    <>
      home
      <PageFrame open level={1} onClose={close}>
        chat
        <AppModal visible>{inside}</AppModal>
      </PageFrame>
      <AppModal visible>menu</AppModal>
    </>
  );
  await draw(modal(<AppModal visible>photo</AppModal>));
  expect(page.textContent).toMatch(/^homechat.*menu.*photo/);
  await draw(
    modal(
      <AppModal visible>
        <Broken />
      </AppModal>,
    ),
  );
  await wait(100);
  expect(page.textContent).toMatch(/^homeSomething went wrong.*Go backmenu$/);
  await act(async () => (page.querySelector('[role=button]') as HTMLElement).click());
  expect(close).toHaveBeenCalledOnce();
});

test('what a host can’t draw is closed, and the next thing is drawn', async () => {
  let thing: ReactNode = <Broken />;
  const host = () => (
    <>
      home
      <Guarded close={() => (thing = 'next')}>
        <OnTop>{thing}</OnTop>
      </Guarded>
    </>
  );
  await draw(host());
  expect(page.textContent).toBe('home');
  await draw(host());
  await wait(1000);
  expect(page.textContent).toBe('homenext');
});

test('a wall keeps keys, readers and back from all beneath, also from what opens later', async () => {
  const closed: string[] = [];
  const closes = (name: string) => () => void closed.push(name);
  const app = (call: boolean) => (
    <>
      <button>app</button>
      <OnTop>
        <button>banner</button>
      </OnTop>
      <AppModal visible wall onRequestClose={closes('wall')}>
        <button>wall</button>
      </AppModal>
      <AppModal visible={call} onRequestClose={closes('call')}>
        <button>call</button>
      </AppModal>
    </>
  );
  await draw(app(false));
  await draw(app(true));
  expect(reachable()).toEqual(['wall']);
  expect(Array.from(page.querySelectorAll('button')).at(-1)?.textContent).toBe('wall');
  pressBack();
  expect(closed).toEqual(['wall']);
});

test('back: what is inside a page comes before it, and a page that went beneath waits', async () => {
  const closed: string[] = [];
  const frame = (name: string, level: number, open = true, inside?: ReactNode) => (
    <PageFrame open={open} level={level} onClose={() => void closed.push(name)}>
      <EB>
        <button>{name}</button>
        {inside}
      </EB>
    </PageFrame>
  );
  const shown = (chat: number) => (
    <>
      {frame('profile', 70)}
      {frame('chat', chat, true, frame('photo', 0))}
      {frame('closed', 90, false, frame('in it', 0))}
    </>
  );
  await draw(shown(80));
  pressBack();
  expect(reachable()).toEqual(['chat', 'photo']);
  await draw(shown(60));
  expect(reachable()).toEqual(['profile']);
  pressBack();
  expect(closed).toEqual(['photo', 'profile']);
});

test('what has opened inside a page closes with it, and when the user is led elsewhere all but calls and alerts', async () => {
  const closed: string[] = [];
  const closes = (name: string) => () => void closed.push(name);
  const layer = (name: string, inside?: ReactNode) => (
    <AppModal visible onRequestClose={closes(name)}>
      {inside}
    </AppModal>
  );
  const app = (open: boolean, level = 45) => (
    <>
      <PageFrame open={open} level={level} onClose={closes('page')}>
        <Panel open onBack={closes('inner page')}>
          {layer('info', layer('people'))}
        </Panel>
      </PageFrame>
      <PageFrame open level={LEVELS.call} onClose={closes('call page')}>
        {layer('call', layer('member'))}
      </PageFrame>
      {layer('photo')}
      <AppAlertHost />
    </>
  );
  await draw(app(true));
  await draw(app(true, 80));
  expect(closed).toEqual([]);
  await draw(app(false));
  expect(new Set(closed)).toEqual(new Set(['inner page', 'info', 'people']));

  closed.length = 0;
  await draw(app(true));
  await act(async () => Alert.alert('Not shared', '', [{ text: 'Not now', onPress: closes('alert') }]));
  await act(async () => leadElsewhere());
  expect(new Set(closed)).toEqual(new Set(['info', 'people', 'photo']));
  await act(async () => dismissAppAlert());
});

test('back never gets past a layer, also when that can’t close yet', async () => {
  const close = vi.fn();
  await draw(
    <PageFrame open level={1} onClose={close}>
      <AppModal visible onRequestClose={() => false}>
        saving
      </AppModal>
    </PageFrame>,
  );
  expect(pressBack()).toBe(true);
  expect(close).not.toHaveBeenCalled();
});

test('a page that opens beside another, inside the same one, keeps keys and readers from all beneath', async () => {
  const panel = (name: string, open: boolean) => (
    <Panel open={open} noHeaderSpace>
      <button>{name}</button>
    </Panel>
  );
  const List = () => (
    <div inert={useCoveredWithin()}>
      <button>chats</button>
    </div>
  );
  const TabBar = () => (
    <div inert={useInnerPage()}>
      <button>tabs</button>
    </div>
  );
  const shown = (group: boolean, info: boolean) => (
    <>
      <TabBar />
      <PageFrame open level={1} onClose={() => undefined}>
        <List />
        {panel('group', group)}
        {panel('info', info)}
      </PageFrame>
    </>
  );
  await draw(shown(false, false));
  expect(reachable()).toEqual(['tabs', 'chats']);
  await draw(shown(true, false));
  expect(reachable()).toEqual(['group']);
  await draw(shown(true, true));
  expect(reachable()).toEqual(['info']);
  await draw(shown(true, false));
  expect(reachable()).toEqual(['group']);
});
