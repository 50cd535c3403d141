import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { atRest, hold, swipe } from './touch';

type Pull = (page: Page, from: { x: number; y: number }, by: number) => Promise<void>;

const byMouse: Pull = async (page, { x, y }, by) => {
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x, y + by, { steps: 12 });
  await page.mouse.up();
};
const byFinger: Pull = (page, from, by) => swipe(page, from, { x: from.x, y: from.y + by });

for (const [hand, pull] of Object.entries({ mouse: byMouse, finger: byFinger })) {
  test(`a list is refreshed when the ${hand} pulls it down from its top`, async ({ gallery }) => {
    const page = await gallery('feed');
    const list = page.getByTestId('pull to refresh');
    await list.scrollIntoViewIfNeeded();
    const first = await list.getByText('Jazz').first().boundingBox();
    if (!first) throw new Error('the list is empty');
    const start = { x: first.x + 80, y: first.y + 10 };
    const times = (count: number) => list.getByText(`Refreshed ${count} times`).first();

    await pull(page, start, 60);
    await pull(page, start, 170);
    await expect(times(1)).toBeVisible();

    await page.mouse.move(start.x, start.y);
    await page.mouse.wheel(0, 150);
    await expect(times(1)).not.toBeInViewport();
    await pull(page, start, 170);
    await page.waitForTimeout(1200);
    await expect(times(2)).toHaveCount(0);
  });
}

test('the own place in the story tray makes a story, opens it, or adds to it', async ({ gallery }) => {
  const page = await gallery('stories');
  const without = page.getByTestId('tray without an own story');
  await without.getByRole('button', { name: 'New story' }).first().click();
  await expect(without.getByText('Opened 0 from nowhere')).toBeVisible();
  await without.getByRole('button', { name: 'Ada' }).first().click();
  await expect(without.getByText('Opened 1 from its picture')).toBeVisible();

  const own = page.getByTestId('tray with an own story');
  // What is this small is often missed by a little.
  const beside = { position: { x: -6, y: 10 } };
  await own.getByRole('button', { name: 'Add to your story' }).first().click(beside);
  await expect(own.getByText('Adding')).toBeVisible();
  await own.getByRole('button', { name: 'Your story', exact: true }).first().click();
  await expect(own.getByText('Opened 0 from its picture')).toBeVisible();
});

test('a mouse pulls the story tray along without opening a story', async ({ gallery }) => {
  const page = await gallery('stories');
  const tray = page.getByTestId('tray with an own story');
  const last = tray.getByRole('button', { name: 'Mae' }).first();
  await expect(last).not.toBeInViewport();
  await tray.getByRole('button', { name: 'Grace' }).first().hover();
  await page.mouse.down();
  const grace = await tray.getByRole('button', { name: 'Grace' }).first().boundingBox();
  await page.mouse.move((grace?.x ?? 0) - 200, grace?.y ?? 0, { steps: 8 });
  await page.mouse.up();
  await expect(last).toBeInViewport();
  await expect(tray.getByText('Nothing tapped').first()).toBeVisible();
  await last.click();
  await expect(tray.getByText('Opened 5 from its picture')).toBeVisible();
});

test('the line stays under the chosen feed when one before it goes', async ({ gallery }) => {
  const page = await gallery('feed');
  const tabs = page.getByTestId('feed tabs').getByRole('tablist').first();
  const tab = (name: string) => tabs.getByRole('tab', { name, exact: true });
  /** How far the middle of the line is from the middle of the tab. */
  const off = (name: string) =>
    tab(name).evaluate((chosen) => {
      const middle = (element: Element | null | undefined) => {
        const { left = 0, width = 0 } = element?.getBoundingClientRect() ?? {};
        return left + width / 2;
      };
      return Math.abs(middle(chosen) - middle(chosen.parentElement?.lastElementChild));
    });
  await tab('Night walks').click();
  await expect.poll(() => off('Night walks')).toBeLessThan(1);
  const lift = await hold(page, await atRest(tab('Jazz')));
  await expect(tab('Jazz')).toHaveCount(0);
  await lift();
  await expect.poll(() => off('Night walks')).toBeLessThan(1);
});

test('a deleted card falls to pieces and the list closes the gap', async ({ gallery }) => {
  const page = await gallery('motion');
  const item = page.getByTestId('deleted card');
  const card = item.getByRole('button', { name: 'Delete' }).first();
  const below = item.getByText('Bring it back').first();
  const gap = async () => ((await below.boundingBox())?.y ?? 0) - ((await card.boundingBox())?.y ?? 0);
  expect(await gap()).toBeGreaterThan(190);
  await card.click();
  await expect.poll(gap).toBeLessThan(1);
  await below.click();
  await expect.poll(gap).toBeGreaterThan(190);
});
