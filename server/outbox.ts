import type { FastifyInstance } from 'fastify';
import type { Db } from './db';
import { now } from './ids';
import { escapeHtml, isLoopbackAddress, isLocalName } from './web';

export type Outbox = ReturnType<typeof createOutbox>;

interface Letter {
  address: string;
  body: string;
  sent_at: number;
}

const KEEP_SECONDS = 24 * 3600;

/** Stands in for a mailer and a text-message service: what they would send is read on this machine. */
export function createOutbox(db: Db) {
  return {
    send(address: string, body: string): void {
      db.run('DELETE FROM outbox WHERE sent_at < ?', now() - KEEP_SECONDS);
      db.insert('outbox', { address, body, sent_at: now() });
    },
    /** Newest first; to one address or to all. */
    letters(address: string | null = null): Letter[] {
      return db.all(
        'SELECT address, body, sent_at FROM outbox WHERE (:address IS NULL OR address = :address) ORDER BY id DESC LIMIT 100',
        { address },
      );
    },
  };
}

/**
 * The page is for whoever sits at this machine: neither another one nor a page from elsewhere gets it. What a proxy
 * passes on comes from this machine too, and may name it as its host.
 */
export function serveOutbox(fastify: FastifyInstance, outbox: Outbox): void {
  fastify.get('/outbox', (request, reply) => {
    const { host, 'x-forwarded-for': passedOnFor } = request.headers;
    const isHere = isLoopbackAddress(request.socket.remoteAddress) && isLocalName(host);
    if (!isHere || passedOnFor !== undefined) {
      return reply.code(403).send({ error: 'The outbox is shown on the machine of the server only' });
    }
    return reply
      .headers({ 'Cache-Control': 'no-store', 'X-Frame-Options': 'DENY' })
      .type('text/html; charset=utf-8')
      .send(page(outbox.letters()));
  });
}

function page(letters: Letter[]): string {
  const rows = letters.map(
    ({ address, body, sent_at }) =>
      `<li><time>${new Date(sent_at * 1000).toLocaleTimeString()}</time> <b>${escapeHtml(address)}</b>` +
      `<p>${escapeHtml(body)}</p></li>`,
  );
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta http-equiv="refresh" content="3">
<title>Kivo outbox</title>
<style>
  body { font: 16px/1.5 system-ui, sans-serif; max-width: 36rem; margin: 2rem auto; padding: 0 1rem }
  ul { list-style: none; padding: 0 }
  li { border-top: 1px solid #8884; padding: .75rem 0 }
  time { float: right; color: #888 }
  p { margin: 0 }
  :root { color-scheme: light dark }
</style>
<h1>Outbox</h1>
<p>What Kivo would mail or text, newest first.</p>
<ul>${rows.join('\n') || '<li>Nothing yet.</li>'}</ul>
</html>`;
}
