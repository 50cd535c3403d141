import type { Family } from '../core';
import { escapeHtml } from '../web';

/** The page behind a shared profile link. A private account shows its name alone. */
export const publicProfile: Family = {
  routes({ fastify, people }) {
    fastify.get<{ Params: { username: string } }>('/@:username', (request, reply) => {
      const found = people.byUsername(request.params.username);
      const account = found?.suspended_reason === null ? found : undefined;
      const [handle, bio] = account?.is_private === 0 ? [`@${account.username}`, account.bio] : ['', ''];
      return reply
        .code(account ? 200 : 404)
        .type('text/html; charset=utf-8')
        .send(page(account ? account.name : 'Nobody here', handle, bio));
    });
  },
};

function page(name: string, handle: string, bio: string): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escapeHtml(name)} on Kivo</title>
<style>
  body { font: 17px/1.5 system-ui, sans-serif; max-width: 28rem; margin: 20vh auto 0; padding: 0 1.5rem; text-align: center }
  a { display: inline-block; margin-top: 1rem; padding: .7rem 1.6rem; border-radius: 2rem; color: #fff; text-decoration: none;
    background: linear-gradient(120deg, #ffb13d, #ff5c7a) }
  p { white-space: pre-line }
  :root { color-scheme: light dark }
</style>
<h1>${escapeHtml(name)}</h1>
<p>${escapeHtml(handle)}</p>
<p>${escapeHtml(bio)}</p>
<a href="/">Open Kivo</a>
</html>`;
}
