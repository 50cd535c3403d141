import type { ReportedKind } from '#/contract/admin';
import { createStore, useStore } from './store';

/** The account or piece of content that an administrator acts on. */
export interface AdminTarget {
  kind: 'user' | ReportedKind;
  /** Absent for an account. */
  id?: string;
  username?: string;
  user_id?: string;
  /** What the sheet shows first; absent: its menu. */
  mode?: 'takedown' | 'restrict' | 'suspend' | 'content';
  /** The report that the action answers. */
  reportId?: string;
  onDone?: () => void;
}
/** `_id` differs at each opening. */
export type OpenAdminTarget = AdminTarget & { _id: number };

const session = createStore<{ token: string | null; isAdmin: boolean }>({ token: null, isAdmin: false });
const target = createStore<OpenAdminTarget | null>(null);

export function setAdminSession(token: string | null | undefined, isAdmin: boolean | null | undefined): void {
  const next = { token: token || null, isAdmin: Boolean(token && isAdmin) };
  session.set((held) => (held.token === next.token && held.isAdmin === next.isAdmin ? held : next));
}

export const getAdminToken = () => session.get().token;
export const useIsAdmin = () => useStore(session, (held) => held.isAdmin);

/** Nothing happens for accounts that aren't administrators. */
export function openAdminActions(chosen: AdminTarget): void {
  if (session.get().isAdmin) target.set({ ...chosen, _id: Date.now() + Math.random() });
}

export const closeAdminActions = () => target.set(null);
export const useAdminTarget = () => useStore(target);
