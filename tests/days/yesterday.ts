import { copyFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { createChance } from './chance';
import { createClock } from './clock';
import { createNetwork } from './network';
import type { Programs } from './parts';
import { createPhone, newKept, type Kept } from './phone';
import { createServer } from './server';

export interface Account {
  id: string;
  username: string;
  name: string;
}

/** How things stand on the evening before: who knows whom, and what lies on the server and on each phone. */
export interface Evening {
  people: Account[];
  /** Ids of a Moment of each. */
  moments: string[];
  /** Id of the group in which all are. */
  group: string;
  phones: { name: string; owner: Account; kept: Kept }[];
  /** The server's folder, with a copy of its data beside them. */
  folder: string;
  /** In ms. */
  at: number;
}

export const addressOf = ({ name }: Pick<Account, 'name'>) => `${name.toLowerCase()}@example.com`;

const PEOPLE = ['Anna', 'Ben', 'Carl', 'Dora'];
export const GROUP_NAME = 'Evenings';
export const PASSWORD = 'river-stone-42';
const DATA = 'kivo.db';
const KEPT = 'evening.db';
const START = Date.UTC(2026, 2, 14, 20);

/** Four people sign up and follow each other. The first one has a second phone, where another one has logged in, too. */
export async function spendYesterday(programs: Programs, folder: string): Promise<Evening> {
  const clock = createClock(START);
  const chance = createChance('yesterday');
  const tell = () => undefined;
  const server = createServer(programs, clock, chance.for('server'), folder);
  await server.ready();
  const network = createNetwork(clock, server, chance.for('network'), tell);
  const words = { toast: tell, alert: tell, drawn: tell };
  const phoneOf = (name: string) =>
    createPhone(name, newKept(), { programs, clock, network, chance: chance.for(name), tell, words });

  async function done<T>(work: Promise<T>): Promise<T> {
    let isOver = false;
    const end = () => void (isOver = true);
    work.then(end, end);
    while (!isOver) await clock.pass(50);
    return work;
  }

  const people: Account[] = [];
  const phones: Evening['phones'] = [];
  const running = [];
  for (const name of PEOPLE) {
    const phone = phoneOf(name);
    const app = phone.start();
    const auth = new (phone.modules()!.AuthClient)('https://kivo.test');
    const username = name.toLowerCase();
    const email = addressOf({ name });
    await done(auth.registerStart(email));
    const code = /\b\d{6}\b/.exec(server.app()?.outbox.letters(email)[0]?.body ?? '')?.[0] ?? '';
    const { ticket } = await done(auth.registerVerify(email, code));
    const birth = { birth_year: 1995, birth_month: 4, birth_day: 12 };
    const reply = await done(auth.registerComplete({ ticket, username, name, password: PASSWORD, ...birth }));
    await done(app.enter(reply));
    const owner = { id: reply.user.user_id, username, name };
    people.push(owner);
    phones.push({ name, owner, kept: phone.kept });
    running.push(phone);
  }
  const second = phoneOf('Anna 2');
  const [anna, , carl] = people as [Account, Account, Account];
  for (const owner of [carl, anna]) {
    const app = second.app() ?? second.start();
    await done(app.logIn(addressOf(owner), PASSWORD));
  }
  phones.push({ name: second.name, owner: anna, kept: second.kept });
  running.push(second);

  for (const phone of running.slice(0, PEOPLE.length)) {
    const { token } = phone.app()!.session()!;
    for (const { username } of people) {
      if (username !== phone.app()!.session()!.user.username)
        await done(phone.modules()!.social.follow(token, { username }, true));
    }
  }
  for (const [place, phone] of running.slice(0, PEOPLE.length).entries()) {
    for (const peer of people.slice(place + 1)) {
      phone.app()!.talkTo(peer)!.send(`Hi ${peer.name}`);
      await clock.pass(1_000);
    }
    phone.app()!.closeChat();
    phone.app()!.posts.moment.start(`The evening of ${phone.name}`);
  }
  const first = running[0]!;
  const others = people.slice(1).map(({ id }) => id);
  const { token } = first.app()!.session()!;
  const { group } = await done(first.modules()!.social.groupCreate(token, GROUP_NAME, others));
  // Whatever is saved a while later is on disk by then.
  await clock.pass(20_000);
  for (const phone of running) {
    phone.show(false);
    await clock.pass(2_000);
    phone.kill();
  }
  const published = server.app()!.db.all<{ id: string }>('SELECT id FROM moments ORDER BY created_at');
  const moments = published.map(({ id }) => id);
  server.stop();
  copyFileSync(join(folder, DATA), join(folder, KEPT));
  return { people, moments, group: group.group_id, phones, folder, at: clock.now() };
}

/** Lays the server's data back to where the evening has left them. */
export function restore({ folder }: Evening): void {
  for (const rest of ['-wal', '-shm']) rmSync(join(folder, DATA + rest), { force: true });
  copyFileSync(join(folder, KEPT), join(folder, DATA));
}
