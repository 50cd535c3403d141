import { afterAll, beforeAll, expect, test } from 'vitest';
import { AuthClient } from '#/authClient';
import type { SessionReply } from '#/contract/auth';
import { createSampleWorld, sampleSignIn } from '../../server/demo/world';
import { createChance } from '../days/chance';
import { startServer, type TestServer } from '../server';
import { signIn } from './people';
import { isButton, namesOf, pause, type Phone } from './phone';
import type { Shadow } from './inside/views';

/** Another one presses elsewhere. */
const SEED = process.env.KIVO_SEED ?? '1';
const PRESSES = 120;
const LONGEST_MS = 600_000;
/** Afterwards there would be nothing left to press. */
const LAST = /^(Log out|Delete (my )?account|Change server|Switch account|Deactivate)/i;
const WAYS = [
  [-40, 0],
  [40, 0],
  [0, -50],
  [0, 50],
] as const;
const REST_MS = 60;

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
  await createSampleWorld(server.app);
});
afterAll(() => server.close());

test(`${PRESSES} presses leave the app whole (seed ${SEED})`, { timeout: LONGEST_MS }, async () => {
  const sample = sampleSignIn(server.app);
  const account = await new AuthClient(server.address).login('maya', sample?.password ?? '');
  const { phone } = await signIn(server, account as SessionReply);
  const chance = createChance(`presses ${SEED}`);
  const trail: string[] = [];
  const pressed = new Set<string>();
  for (let count = 1; count <= PRESSES; count += 1) {
    trail.push(`${count}: ${await act(phone, chance, pressed)}`);
    await pause(REST_MS);
    expect(phone.faults, trail.slice(-8).join('\n')).toEqual([]);
  }
});

/** Does something that a finger could do here, and says what. */
async function act(
  phone: Phone,
  chance: ReturnType<typeof createChance>,
  pressed: Set<string>,
): Promise<string> {
  const views = phone.reachable();
  const buttons = views.filter((view) => isButton(view) && !LAST.test(nameOf(view)));
  if (buttons.length === 0 || chance.happens(0.1)) {
    phone.back();
    return 'back';
  }
  if (chance.happens(0.02)) {
    phone.leave(true);
    await pause(REST_MS);
    phone.leave(false);
    return 'away and back';
  }
  const lists = views.filter(({ viewName }) => /ScrollView$/.test(viewName));
  if (lists.length > 0 && chance.happens(0.1))
    return scroll(phone, chance.pick(lists), chance.between(0, 4000));

  // What lies over others comes last, and what nobody has pressed yet has most to tell.
  const fresh = buttons.filter((view) => !pressed.has(nameOf(view)));
  const view = chance.pick((fresh.length > 0 && chance.happens(0.75) ? fresh : buttons).slice(-12));
  const name = nameOf(view);
  pressed.add(name);
  if (view.viewName === 'AndroidTextInput') {
    phone.write(view, `Hello ${pressed.size}`);
    return `write into ${name}`;
  }
  const [x, y] = [195, 110];
  phone.touch(view, 'topTouchStart', x, y);
  await pause(chance.pick([60, 60, 160, 160, 550]));
  const [dx, dy] = chance.pick(WAYS);
  const isDrag = chance.happens(0.2);
  for (let step = 1; isDrag && step <= 6; step += 1) {
    phone.touch(view, 'topTouchMove', x + dx * step, y + dy * step);
    await pause(16);
  }
  phone.touch(view, 'topTouchEnd', x, y);
  return `${isDrag ? 'drag' : 'press'} ${name}`;
}

function scroll(phone: Phone, list: Shadow, y: number): string {
  const event = {
    contentOffset: { x: 0, y },
    contentSize: { width: 390, height: 9000 },
    layoutMeasurement: { width: 390, height: 844 },
    contentInset: { top: 0, left: 0, right: 0, bottom: 0 },
    velocity: { x: 0, y: 0 },
    zoomScale: 1,
    responderIgnoreScroll: true,
  };
  for (const type of ['ScrollBeginDrag', 'Scroll', 'ScrollEndDrag', 'MomentumScrollEnd']) {
    phone.tell(list, `top${type}`, event);
  }
  return `scroll to ${y}`;
}

/** Without its numbers: they change with the time. */
const nameOf = (view: Shadow): string => (namesOf(view)[0] || view.viewName).replace(/\d+/g, '').slice(0, 50);
