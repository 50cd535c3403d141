import type { Locator, Page } from '@playwright/test';
import { devtools } from './devtools';

// Touches that go through the browser as a finger's do: it scrolls, zooms and leaves the page by them, which the
// events of `page.mouse` never show.

export interface Point {
  x: number;
  y: number;
}

const STEP_MS = 16;

/** The fingers on the glass; none lifts the last ones. */
async function touch(page: Page, type: 'touchStart' | 'touchMove' | 'touchEnd', fingers: Point[]) {
  const touchPoints = fingers.map((finger, id) => ({ ...finger, id }));
  await (await devtools(page)).send('Input.dispatchTouchEvent', { type, touchPoints });
}

/** One finger from here to there, which takes about `ms`. */
export async function swipe(page: Page, from: Point, to: Point, { ms = 200 } = {}): Promise<void> {
  await glide(page, (part) => [between(from, to, part)], ms);
}

/** Two fingers side by side around a point, whose distance goes from `from` to `to`. */
export async function pinch(page: Page, middle: Point, from: number, to: number): Promise<void> {
  const fingers = (part: number) => {
    const half = (from + (to - from) * part) / 2;
    return [-half, half].map((aside) => ({ x: middle.x + aside, y: middle.y }));
  };
  await glide(page, fingers, 200);
}

/** A touchpad's pinch there, as a mouse's wheel makes it with Ctrl: outwards where `notches` are above 0. */
export async function wheelPinch(page: Page, { x, y }: Point, notches: number): Promise<void> {
  await page.mouse.move(x, y);
  await page.keyboard.down('Control');
  for (let notch = 0; notch < Math.abs(notches); notch += 1) {
    await page.mouse.wheel(0, -100 * Math.sign(notches));
  }
  await page.keyboard.up('Control');
}

/** A finger rests there until the answered function lifts it. */
export async function hold(page: Page, at: Point): Promise<() => Promise<void>> {
  await touch(page, 'touchStart', [at]);
  return () => touch(page, 'touchEnd', []);
}

/** A finger rests on something until what that opens is on show: a busy machine notices late how long it has. */
export async function holdUntil(shown: Locator, target: Locator): Promise<void> {
  const lift = await hold(target.page(), await atRest(target));
  await shown.waitFor();
  await lift();
}

/**
 * Presses what lies there twice within the page's own time: also on a busy machine both belong to one double tap. Or the
 * second time what lies somewhere else. A page that was `busy` hears of both fingers before the first one's click, and of
 * the second tap `lateMs` after it.
 */
export async function doubleTap(
  page: Page,
  at: Point,
  gapMs: number,
  { next = at, busy = false, lateMs = 0 } = {},
): Promise<void> {
  await page.evaluate(
    async ({ first, second, gap, busy, lateMs }) => {
      const start = performance.now();
      const tell = ({ x, y }: { x: number; y: number }, after: number, ...types: string[]) => {
        const target = document.elementFromPoint(x, y);
        for (const type of types) {
          const Kind = type === 'click' ? MouseEvent : PointerEvent;
          const detail = Number(type === 'click');
          const about = { bubbles: true, cancelable: true, clientX: x, clientY: y, detail };
          const event = new Kind(type, about);
          Object.defineProperty(event, 'timeStamp', { value: start + after });
          target?.dispatchEvent(event);
        }
      };
      const press = ['pointerdown', 'pointerup'];
      tell(first, 0, ...press);
      if (busy) tell(second, gap, ...press);
      tell(first, 0, 'click');
      await new Promise((go) => setTimeout(go, gap + lateMs));
      tell(second, gap, ...(busy ? [] : press), 'click');
    },
    { first: at, second: next, gap: gapMs, busy, lateMs },
  );
}

/**
 * Presses that place `ms`, by the page's own time, after a button has come or gone: it was aimed at what stood there before.
 */
export const pressLate = (page: Page, at: Point, name: string, comes: boolean, ms: number): Promise<void> =>
  page.evaluate(
    async ({ at, name, comes, ms }) => {
      const isThere = () =>
        Array.from(document.querySelectorAll('button')).some(
          (it) => (it.getAttribute('aria-label') ?? it.textContent) === name,
        );
      while (isThere() !== comes) await new Promise(requestAnimationFrame);
      await new Promise((go) => setTimeout(go, ms));
      const about = { bubbles: true, cancelable: true, clientX: at.x, clientY: at.y, detail: 1 };
      const target = document.elementFromPoint(at.x, at.y);
      target?.dispatchEvent(new PointerEvent('pointerdown', about));
      for (const type of ['mousedown', 'mouseup', 'click'])
        target?.dispatchEvent(new MouseEvent(type, about));
    },
    { at, name, comes, ms },
  );

export async function middleOf(target: Locator): Promise<Point> {
  const box = await target.boundingBox();
  if (!box) throw new Error('it is not on the page');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/** Waits until something has stopped moving and takes touches: what has just opened takes none yet. */
export async function atRest(target: Locator): Promise<Point> {
  await target.click({ trial: true });
  return middleOf(target);
}

async function glide(page: Page, fingers: (part: number) => Point[], ms: number): Promise<void> {
  const steps = Math.max(2, Math.round(ms / STEP_MS));
  const start = Date.now();
  await touch(page, 'touchStart', fingers(0));
  for (let step = 1; step <= steps; step += 1) {
    const early = start + step * STEP_MS - Date.now();
    if (early > 0) await new Promise((resolve) => setTimeout(resolve, early));
    await touch(page, 'touchMove', fingers(step / steps));
  }
  await touch(page, 'touchEnd', []);
}

function between(from: Point, to: Point, part: number): Point {
  return { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part };
}
