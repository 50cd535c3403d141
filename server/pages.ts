/**
 * One page or app as calls, presence and events tell it apart: two tabs share a session, so each names itself
 * in the header X-Page. Without a name it stands for all of its session.
 */
export function pageOf(session: string, name: unknown): string {
  return typeof name === 'string' && /^[\w-]{1,64}$/.test(name) ? `${session}.${name}` : session;
}

export function isSamePage(one: string, other: string): boolean {
  return one === other || one.startsWith(`${other}.`) || other.startsWith(`${one}.`);
}
