import { digestOf } from '#/shared/digest';

/** Leaves out the lists that the caller has already, as their digests in the call say. */
export function withoutHeld<Page extends object>(page: Page, held: unknown, names: (keyof Page)[]): Page {
  if (typeof held !== 'object' || held === null) return page;
  const digests = new Map<unknown, unknown>(Object.entries(held));
  const rest = { ...page };
  for (const name of names) {
    if (digests.has(name) && digests.get(name) === digestOf(JSON.stringify(page[name]))) delete rest[name];
  }
  return rest;
}
