import type { Page } from '@playwright/test';
import { message } from './calls';
import { expect, test } from './fixtures';
import { callOn, chatOn, ring, uncovered } from './screens';
import { atRest, doubleTap, swipe } from './touch';

const SLOTS = ['Home', 'Voices', 'Messages', 'Moments', 'Profile'];
const BAR_WIDTH = 390 - 2 * 14;
async function choose(page: Page, name: string) {
  const x = (BAR_WIDTH * (SLOTS.indexOf(name) + 0.5)) / SLOTS.length;
  await page.getByTestId('tab bar').click({ position: { x, y: 20 } });
}
async function openCreateMenu(page: Page) {
  await page.getByRole('button', { name: 'Create' }).click();
  await atRest(page.getByText('Shares for 24 hours'));
}
const slot = (page: Page, name: string) => page.getByRole('tab', { name: new RegExp(`^${name}`) });

test('tabs change at a tap and a drag, and back leads home', async ({ signedIn }) => {
  const { page } = await signedIn('Tabea One');
  await expect(page.getByRole('button', { name: 'Create' })).toBeVisible();
  for (const name of ['Profile', 'Voices', 'Moments']) {
    await choose(page, name);
    await expect(slot(page, name)).toHaveAttribute('aria-selected', 'true');
  }
  // Keys reach only the tab on show.
  const create = page.getByRole('button', { name: 'Create', includeHidden: true }).first();
  await create.focus();
  await expect(create).not.toBeFocused();
  await choose(page, 'Messages');
  await expect(slot(page, 'Messages')).toHaveAttribute('aria-selected', 'true');
  await page.keyboard.press('Escape');
  await expect(slot(page, 'Moments')).toHaveAttribute('aria-selected', 'true');

  // By keys as well. A tab that is left at once doesn't come back.
  await slot(page, 'Messages').press('Enter');
  await expect(slot(page, 'Messages')).toHaveAttribute('aria-selected', 'true');
  await page.keyboard.press('Escape');
  await page.waitForTimeout(600);
  await expect(slot(page, 'Moments')).toHaveAttribute('aria-selected', 'true');

  await slot(page, 'Profile').press('Enter');
  await expect(slot(page, 'Profile')).toHaveAttribute('aria-selected', 'true');
  await page.keyboard.press('Escape');
  await expect(slot(page, 'Home')).toBeFocused();
  // Whoever is quick has gone on from the pressed button before its tab shows.
  await slot(page, 'Profile').press('Enter');
  await expect(slot(page, 'Profile')).toHaveAttribute('aria-selected', 'true');
  const profile = await slot(page, 'Profile').elementHandle();
  await slot(page, 'Home').evaluate((home: HTMLElement, next) => {
    home.click();
    (next as HTMLElement).focus();
  }, profile);
  await expect(slot(page, 'Home')).toHaveAttribute('aria-selected', 'true');
  await expect(slot(page, 'Profile')).toBeFocused();

  const bar = (await page.getByTestId('tab bar').boundingBox())!;
  await page.mouse.move(bar.x + bar.width * 0.7, bar.y + 20);
  await page.mouse.down();
  await page.mouse.move(bar.x + bar.width * 0.95, bar.y + 20, { steps: 6 });
  await page.mouse.up();
  await expect(slot(page, 'Profile')).toHaveAttribute('aria-selected', 'true');
  await page.keyboard.press('Escape');
  await expect(slot(page, 'Home')).toHaveAttribute('aria-selected', 'true');
});

test('a finger that swipes to the right stays in the app', async ({ signedIn }) => {
  const { page } = await signedIn('Tabea Swipes');
  await expect(slot(page, 'Home')).toHaveAttribute('aria-selected', 'true');
  await expect(page.getByTestId('intro')).toHaveCount(0);
  await atRest(page.getByRole('button', { name: 'Create' }));
  const bar = (await page.getByTestId('tab bar').boundingBox())!;
  const y = bar.y + 20;
  await swipe(page, { x: bar.x + 20, y }, { x: bar.x + bar.width * 0.72, y });
  await expect(slot(page, 'Moments')).toHaveAttribute('aria-selected', 'true');
  // A browser that a test drives never goes back by a swipe; this is what keeps the others from it.
  await expect(page.locator('html')).toHaveCSS('overscroll-behavior-x', 'none');
});

test('the bar comes back after a menu, and still takes touches', async ({ signedIn }) => {
  const { page } = await signedIn('Tabea Two');
  await openCreateMenu(page);
  await page.keyboard.press('Escape');
  await expect(page.getByText('Shares for 24 hours')).toBeHidden();
  await choose(page, 'Profile');
  await expect(slot(page, 'Profile')).toHaveAttribute('aria-selected', 'true');
});

test('a double tap in a menu opens one thing', async ({ signedIn }) => {
  const { page } = await signedIn('Tabea Three');
  await openCreateMenu(page);
  const row = (await page.getByRole('button', { name: /^Voice post/ }).boundingBox())!;
  const below = (await page.getByLabel('Your story').boundingBox())!;
  // A point where the menu's row lies over the button that makes a story.
  const [x, y] = [Math.max(row.x, below.x) + 8, Math.max(row.y, below.y) + 4];
  expect(y).toBeLessThan(Math.min(row.y + row.height, below.y + below.height));
  await doubleTap(page, { x, y }, 80);
  await atRest(page.getByRole('button', { name: 'Record', exact: true }));
  await expect(page.getByText('New voice post')).toBeVisible();
});

test('a double tap on "Back" goes one page back, and opens nothing there', async ({ friends }) => {
  const [{ page }] = await friends('Tabea Four', 'Tilda');
  await slot(page, 'Messages').press('Enter');
  await page.getByRole('button', { name: /^Tilda .*new message/ }).click();
  await expect(chatOn(page)).toBeInViewport();
  const back = async () => {
    await doubleTap(page, await atRest(page.getByRole('button', { name: 'Back', exact: true }).last()), 120);
    await page.waitForTimeout(500);
  };
  await back();
  await expect(slot(page, 'Messages')).toHaveAttribute('aria-selected', 'true');
  await back();
  await expect(slot(page, 'Home')).toHaveAttribute('aria-selected', 'true');
  await expect(page.getByText('Shares for 24 hours')).toBeHidden();
});

test('what another person does is told at once, and a tap leads there', async ({ signedIn, newPerson }) => {
  const { page, account } = await signedIn('Nora Told');
  const other = await newPerson('Otto Teller');
  await other.call('/follow', { username: account.user.username, on: true });
  const banner = page.getByRole('button', { name: 'Otto Teller started following you' });
  await expect(banner).toBeVisible();
  await expect(page.getByRole('button', { name: 'Notifications, 1 new' })).toBeVisible();
  // The second tap lands where the page that opens has its "Back".
  await atRest(banner);
  await doubleTap(page, { x: 30, y: 30 }, 120);
  await expect(page.getByText('ottoteller', { exact: true }).first()).toBeVisible();
  await page.waitForTimeout(600);
  await expect(page.getByRole('button', { name: 'Back' })).toBeVisible();
  await page.keyboard.press('Escape');

  await other.call('/dm/send', message(account, 'Hello'));
  await expect(page.getByRole('button', { name: 'Otto Teller Sent a message' })).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Messages, 1 unread' })).toBeVisible();
});

/** Notes the level of each page that is drawn, as React tells its developer tools. */
function noteDrawnPages(): void {
  interface Fiber {
    child: Fiber | null;
    sibling: Fiber | null;
    alternate: Fiber | null;
    flags: number;
    memoizedProps: Record<string, unknown> | null;
  }
  const PERFORMED_WORK = 1;
  const drawn: unknown[] = [];
  const visit = (fiber: Fiber | null) => {
    for (let at = fiber; at; at = at.sibling) {
      const props = at.memoizedProps ?? {};
      const isFrame = 'level' in props && 'onClose' in props;
      if (isFrame && at.flags & PERFORMED_WORK) drawn.push(props.level);
      if (at.child !== at.alternate?.child) visit(at.child);
    }
  };
  const onCommitFiberRoot = (_: number, root: { current: Fiber }) => visit(root.current);
  const hook = {
    supportsFiber: true,
    inject: () => 1,
    onCommitFiberRoot,
    onCommitFiberUnmount: () => undefined,
  };
  Object.assign(window, { drawn, __REACT_DEVTOOLS_GLOBAL_HOOK__: hook });
}

test('a badge that changes draws no page again', async ({ signedIn, newPerson, isListening }) => {
  const { page, account } = await signedIn('Dora Drawn');
  await page.addInitScript(noteDrawnPages);
  await page.reload();
  const [first, second] = [await newPerson('Fred First'), await newPerson('Sara Second')];
  await isListening(account);
  const drawn = () => page.evaluate(() => (window as unknown as { drawn: number[] }).drawn.splice(0));

  await first.call('/follow', { username: account.user.username, on: true });
  await page.getByRole('button', { name: 'Fred First started following you' }).click();
  await expect(page.getByRole('heading', { name: 'fredfirst', exact: true })).toBeVisible();
  await expect.poll(async () => (await drawn()).length).toBeGreaterThan(0);
  await expect(async () => {
    await page.waitForTimeout(700);
    expect(await drawn()).toEqual([]);
  }).toPass();
  await second.call('/follow', { username: account.user.username, on: true });
  const heart = page.getByRole('button', { name: 'Notifications, 2 new', includeHidden: true });
  await expect(heart).toHaveCount(1);
  expect(await drawn()).toEqual([]);
});

test('a call rings, and ends on both sides when one hangs up', async ({ signedIn, newPerson }) => {
  const phone = await signedIn('Carla Called');
  const caller = await newPerson('Rick Ringer');
  const { page } = phone;
  const call = callOn(page);

  const room = await ring(phone, caller);
  await caller.call('/call/hangup', { room, reason: 'hangup' });
  await expect(call).toBeHidden();
  await uncovered(page);

  // What was open under a call still closes first afterwards.
  await choose(page, 'Voices');
  await page.getByRole('button', { name: 'Make a new feed' }).click();
  const explanation = page.getByRole('heading', { name: 'Make your own feed' });
  await expect(explanation).toBeVisible();
  await ring(phone, caller);
  await page.keyboard.press('Escape');
  await expect(call).toBeHidden();
  await page.keyboard.press('Escape');
  await expect(explanation).toBeHidden();
  await expect(page.getByRole('heading', { name: 'New feed' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(slot(page, 'Voices')).toHaveAttribute('aria-selected', 'true');
});
