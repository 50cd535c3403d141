import * as check from '../check';
import type { Family } from '../core';
import { now } from '../ids';
import { refuse } from '../refusal';

const KEPT_TIMINGS = 1000;
const DEVICES = 50;

export const services: Family = {
  steps: [
    {
      name: 'services: device keys and timings',
      sql: `
        CREATE TABLE device_keys (
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          device_id TEXT NOT NULL,
          key TEXT NOT NULL,
          published_at REAL NOT NULL,
          PRIMARY KEY (account_id, device_id)
        );
        CREATE TABLE timings (
          id INTEGER PRIMARY KEY AUTOINCREMENT,
          account_id TEXT NOT NULL,
          kind TEXT NOT NULL,
          steps TEXT NOT NULL,
          created_at REAL NOT NULL
        );
      `,
    },
  ],
  routes({ fastify, route, db, settings }) {
    fastify.get('/healthz', () => ({}));

    route('/turn/credentials', () => ({ servers: settings.relays }));

    route('/debug/timing', ({ me, body }) => {
      const kind = check.text(body.kind, 'The kind', { most: 40 });
      const steps = JSON.stringify(check.record(body.steps, 'The steps', { most: 20_000 }));
      db.insert('timings', { account_id: me.id, kind, steps, created_at: now() });
      db.run('DELETE FROM timings WHERE id <= (SELECT max(id) FROM timings) - ?', KEPT_TIMINGS);
    });

    route('/keys/publish', ({ me, body }) => {
      const device = check.id(body.device_id, 'The device');
      const key = check.text(body.key, 'The key', { most: 100 });
      if (Buffer.from(key, 'base64').length !== 32) refuse(400, "That isn't a key");
      db.run(
        'REPLACE INTO device_keys (account_id, device_id, key, published_at) VALUES (?, ?, ?, ?)',
        me.id,
        device,
        key,
        now(),
      );
      db.run(
        `DELETE FROM device_keys WHERE account_id = :me AND device_id NOT IN (
           SELECT device_id FROM device_keys WHERE account_id = :me ORDER BY published_at DESC LIMIT :most)`,
        { me: me.id, most: DEVICES },
      );
    });

    route('/keys/get', ({ body }) => {
      const ids = check.list(body.user_ids, 'The people', check.id);
      const rows = db.all<{ account_id: string; device_id: string; key: string }>(
        `SELECT account_id, device_id, key FROM device_keys
         WHERE account_id IN (SELECT value FROM json_each(?)) ORDER BY published_at`,
        JSON.stringify(ids),
      );
      const devicesOf = (id: string) =>
        rows.filter((row) => row.account_id === id).map(({ device_id, key }) => ({ device_id, key }));
      return { keys: Object.fromEntries(ids.map((id) => [id, devicesOf(id)])) };
    });

    route('/keys/revoke', ({ me, body }) => {
      const device = check.id(body.device_id, 'The device');
      db.run('DELETE FROM device_keys WHERE account_id = ? AND device_id = ?', me.id, device);
    });
  },
};
