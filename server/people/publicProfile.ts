import type { Family } from '../core';
import { openPage } from '../openPage';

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
        .send(openPage(account ? account.name : 'Nobody here', handle, bio));
    });
  },
};
