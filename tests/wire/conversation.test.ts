import { expect, test, vi } from 'vitest';
import type { PollReply } from '#/contract/events';
import type * as Open from '#/lib/chat/conversation/open';
import type * as Config from '#/config';
import type * as Incoming from '#/lib/incomingBus';
import { friends, type Phone } from './phone';
import { withServer } from './server';
import './xhr';

vi.mock('#/platform/appState', () => ({ activity: () => 'active', onActivity: () => () => undefined }));

const server = withServer();

/** The client's modules as one phone has them: what they keep in memory is gone with the next start. */
async function start({ token, id, name }: Phone) {
  vi.resetModules();
  const { setServerUrl } = (await import('#/config')) as typeof Config;
  await setServerUrl(server.address);
  const chats = (await import('#/lib/chat/conversation/open')) as typeof Open;
  const { emitIncomingDm } = (await import('#/lib/incomingBus')) as typeof Incoming;
  let running = true;
  void (async () => {
    for (let cursor = -1; running;) {
      const query = `user_id=${id}&after=${cursor}&wait=1`;
      const reply = await fetch(`${server.address}/poll?${query}`, {
        headers: { 'X-Auth-Token': token },
      }).catch(() => null);
      if (!reply) continue;
      const batch = (await reply.json()) as PollReply;
      cursor = batch.cursor;
      for (const event of batch.events) {
        if (event.type === 'group') chats.groupChanged(token, event.group_id);
        if (event.type !== 'dm') continue;
        if (event.message && event.from !== id) emitIncomingDm(event);
        else chats.directChanged(token, event.thread_id);
      }
    }
  })();
  const me = { token, username: name };
  return {
    with: (peer: Phone) => chats.directChat(me, { username: peer.name }),
    group: (groupId: string) => chats.groupChat(me, groupId),
    stop() {
      running = false;
      chats.forgetChats(token);
    },
  };
}

test('two people write', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const [annas, bens] = [await start(anna), await start(ben)];
  const one = annas.with(ben);
  const other = bens.with(anna);
  one.open();
  other.open();
  for (let i = 0; i < 5; i += 1) {
    one.send(`a${i}`);
    other.send(`b${i}`, true);
  }
  const texts = (chat: typeof one) => chat.get().rows.map((row) => row.text + (row.state ?? ''));
  await vi.waitFor(() => expect(texts(one)).toHaveLength(10), 3000);
  await vi.waitFor(() => expect(texts(other)).toEqual(texts(one)), 3000);
  annas.stop();
  bens.stop();
});
