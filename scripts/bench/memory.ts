// What an hour of use leaves behind: the same tour through the app again and again, and what stays of each.
import type { Page } from '@playwright/test';
import { join } from 'node:path';
import { AuthClient } from '#/authClient';
import { createSampleWorld, sampleSignIn } from '../../server/demo/world';
import { devtools } from '../../tests/app/devtools';
import { swipe } from '../../tests/app/touch';
import { startServer } from '../../tests/server';
import { print, sized } from '../figures';
import { AUTOPLAY, openBrowser, signedInPhone } from '../phone';

/** The first tours load each page and fill what is kept on purpose. */
const WARM = sized(4, 1);
/**
 * Growth is counted over these alone and divided by their number, so 600 KB more after 12 tours
 * are 50 KB a tour.
 */
const TOURS = sized(12, 1);

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist') });
  await createSampleWorld(server.app);
  const { password = '' } = sampleSignIn(server.app) ?? {};
  const session = await new AuthClient(server.address).login('maya', password);
  // A login can also be answered without a token. Stopping here gives the reason at once, where
  // the page would only wait in vain for its first screen.
  if (!('token' in session)) throw new Error('the sample people sign in by their password alone');
  const browser = await openBrowser(AUTOPLAY);
  const page = await (await signedInPhone(browser, server, session)).newPage();
  await page.goto(server.address);
  await page.getByTestId('intro').waitFor({ state: 'detached' });

  for (let tour = 0; tour < WARM; tour += 1) await tourOf(page);
  // Read after the warm tours, so that what is loaded once doesn't count as growth.
  const before = await kept(page);
  for (let tour = 0; tour < TOURS; tour += 1) await tourOf(page);
  const after = await kept(page);
  print(`memory after ${WARM} tours of the app`, before.kilobytes, 'KB');
  print('more after each further tour', (after.kilobytes - before.kilobytes) / TOURS, 'KB');
  print('more elements after each further tour', (after.elements - before.elements) / TOURS, '');
  print('more listeners after each further tour', (after.listeners - before.listeners) / TOURS, '');
  await browser.close();
  await server.close();
}

/** Home, a profile, comments, stories, voices, a chat, Moments and the settings. */
async function tourOf(page: Page): Promise<void> {
  // Leaves out what lies inside an inert part of the page. Without it, `first` could pick a button
  // of the same name that can't be pressed at the moment.
  const inReach = page.locator(':not([inert] *)');
  const press = (name: string | RegExp) => page.getByRole('button', { name }).and(inReach).first().click();
  // By default the finger moves up, from 600 to 200, which moves the list on; `scroll(200, 700)`
  // brings it back.
  const scroll = (from = 600, to = 200) => swipe(page, { x: 200, y: from }, { x: 200, y: to });
  const rest = () => page.waitForTimeout(400);
  const tab = async (name: string | RegExp) => {
    await page.getByRole('tab', { name }).first().press('Enter');
    await rest();
  };
  const back = async () => {
    // The rest before the key lets what was just opened arrive, so that the tour includes showing
    // it, and the one after lets it go away.
    await rest();
    await page.keyboard.press('Escape');
    await rest();
  };

  // Starting with a tab makes the tours repeatable: the one before ends on Profile with the
  // settings closed, and this leads back to Home.
  await tab('Home');
  await press('Comments');
  await back();
  await press('Leena Das');
  await press('Next story');
  await back();
  await scroll();
  await rest();
  await scroll(200, 700);
  await tab('Voices');
  await scroll();
  await rest();
  await scroll();
  await rest();
  await tab(/^Messages/);
  await press(/^Sunday table/);

  // The chat grows by one message with each tour, so a little of the growth measured is real
  // content.
  await page.getByPlaceholder('Message…').fill('How are you?');
  await press('Send');
  await back();
  await tab('Moments');
  await scroll();
  await rest();
  await scroll();
  await rest();
  await tab('Profile');
  await press('Settings');
  await back();
}

async function kept(page: Page) {
  const session = await devtools(page);
  // Collecting first leaves only what is still referred to; otherwise the figure would depend on
  // when the browser last cleaned up.
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  // The nodes include pieces of text as well as elements, and also those taken out of the page but
  // still held by a script.
  const { nodes, jsEventListeners } = await session.send('Memory.getDOMCounters');
  return { kilobytes: usedSize / 1024, elements: nodes, listeners: jsEventListeners };
}

void main();
