import { expect, type Locator, type Page } from '@playwright/test';
import { message } from './calls';
import type { Person, SignedIn } from './fixtures';

// How tests know the screens that many of them pass through: what changes there changes here alone.

export const chatOn = (page: Page): Locator => page.getByRole('button', { name: 'Voice call' });
export const callOn = (page: Page): Locator => page.getByText(/^Incoming (video )?call$/);
export const notificationsOn = (page: Page): Locator =>
  page.getByRole('heading', { name: 'Notifications', exact: true });

/** Waits for what only screen readers are told, from before it happens: it doesn't stay. */
export const told = (page: Page, text: string): Promise<void> =>
  page.getByText(text, { exact: true }).waitFor({ state: 'attached' });

const aSecond = (page: Page): Promise<unknown> =>
  page.evaluate(() => new Promise((go) => setTimeout(go, 1000)));

/** What a call or story that has ended by itself uncovers takes no tap for 750 ms, by the page's own time. */
export const uncovered = aSecond;

/**
 * Accounts are changed one at a time: for 900 ms, by the page's own time, the next tap counts for nothing. Nothing on the
 * page shows when that is over.
 */
export const nextChoice = aSecond;

/** By pointer, not by keys: the bar takes that on a layer over the tabs, and still slides in after the start. */
export async function openTab(page: Page, name: string): Promise<void> {
  const tab = page.getByRole('tab', { name });
  await expect(async () => {
    await tab.click({ force: true });
    await expect(tab).toHaveAttribute('aria-selected', 'true', { timeout: 1_000 });
  }).toPass();
}

/** Opens the chat with somebody from the banner of a message. */
export async function openChat({ page, account }: SignedIn, friend: Person): Promise<Locator> {
  await friend.call('/dm/send', message(account, 'Look'));
  await page.getByRole('button', { name: `${friend.user.name} Sent a message` }).click();
  await expect(chatOn(page)).toBeInViewport();
  return chatOn(page);
}

/** Somebody calls, and the phone shows it. Answers the id of the call's room. */
export async function ring({ page, account }: SignedIn, caller: Person, video = false): Promise<string> {
  const { room } = await caller.call('/call/invite', { to_username: account.user.username, video });
  await expect(callOn(page)).toBeVisible();
  return room;
}

/** Its user looks at another app, or tab, and what is being made is `stored`. */
export async function leaveApp(page: Page, stored: string): Promise<void> {
  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain(stored);
}

/** The phone ends the app meanwhile. Starts it again. */
export async function endInBackground(page: Page, stored: string): Promise<void> {
  await leaveApp(page, stored);
  await page.reload();
}

/** What would be offered to its author again if the app ended now. */
export const begunOn = (page: Page): Promise<string[]> =>
  page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('kivo.begun')));
