import { social } from '#/social';

const underWay = new Set<Promise<unknown>>();

/** The user sees somebody's story. */
export function tellSeen(token: string, storyId: string): void {
  const told: Promise<unknown> = social
    .storyView(token, storyId)
    .catch(() => undefined)
    .then(() => underWay.delete(told));
  underWay.add(told);
}

/** Settles when the server knows what the user has seen, and can say whose stories are new. */
export async function whenSeenIsTold(): Promise<void> {
  await Promise.all(underWay);
}
