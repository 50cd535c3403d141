import type { Family } from '../core';
import { refuse } from '../refusal';
import { drawScene, SCENES, SIDE } from './pictures';

type Kind = 'gifs' | 'stickers';

/** Without words it is the list of what is liked most. */
interface Query {
  q?: unknown;
  limit?: unknown;
}

const MOST = 50;
const FORMATS = { gifs: 'gif', stickers: 'webp' };

/** Stands in for the public service of GIFs and stickers, with a few pictures of its own. */
export const gifs: Family = {
  routes({ fastify }) {
    for (const kind of ['gifs', 'stickers'] as const) {
      for (const list of ['search', 'trending']) {
        fastify.get<{ Querystring: Query }>(`/gifs/v1/${kind}/${list}`, async (request) =>
          answer(kind, `${request.protocol}://${request.host}`, request.query),
        );
      }
      fastify.get<{ Params: { name: string } }>(`/gifs/v1/${kind}/files/:name`, async (request, reply) => {
        // Stories hold addresses from when stickers were GIFs.
        const [, id = '', still] = /^(\w+?)(-still)?\.(?:gif|webp)$/.exec(request.params.name) ?? [];
        const picture = await drawScene(id, kind === 'stickers', still !== undefined);
        if (!picture) refuse(404, "That GIF isn't there");
        return reply
          .headers({ 'Content-Type': `image/${FORMATS[kind]}`, 'Cache-Control': 'public, max-age=86400' })
          .send(picture);
      });
    }
  },
};

function answer(kind: Kind, server: string, { q, limit }: Query) {
  const words = typeof q === 'string' ? q.toLowerCase().split(/\s+/).filter(Boolean) : [];
  const found = SCENES.filter((scene) => words.every((word) => scene.words.includes(word)));
  const most = Math.min(MOST, Math.max(1, Number(limit) || MOST));
  const size = { width: String(SIDE), height: String(SIDE) };
  const file = (name: string) => ({
    url: `${server}/gifs/v1/${kind}/files/${name}.${FORMATS[kind]}`,
    ...size,
  });
  return {
    data: found.slice(0, most).map(({ id }) => ({
      id: `${kind}-${id}`,
      images: { fixed_width: file(id), fixed_width_still: file(`${id}-still`) },
    })),
  };
}
