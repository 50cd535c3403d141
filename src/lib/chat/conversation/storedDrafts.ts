import { onActivity } from '#/platform/appState';
import { watchOtherTabs } from '#/platform/otherTabs';
import { written } from '#/shared/written';
import { accountLists } from '../../accountLists';
import { PAGE_HEADER } from '../../pageName';
import { createBus } from '../../store';
import { tagOf } from '../threadCache';
import type { Begun, Edit } from './core';
import type { ConversationState } from './types';

/** What stands in a chat's field, without texts that came back, and what it is for. */
export interface Draft extends Begun, Pick<ConversationState<unknown>, 'editing'> {
  /** What "Edit" put aside. */
  before: Begun | null;
  /** By message: new words that the server doesn't have. */
  unsaved?: [string, Pick<Edit, 'text' | 'words'> & { isRefused: boolean }][];
  /** Those of them that the server is being told. */
  underWay?: string[];
  /** The new words in the field were sent before, and couldn't be saved. */
  isBack?: boolean;
}

export interface KeptDraft extends Draft {
  /** In ms. */
  at: number;
  /** The tab, or run of the app, that has it in memory, too. */
  page: string;
}

/** Followed by the account's tag. */
const KEY = 'kivo.drafts.v1.';
export const draftLists = accountLists<KeptDraft>(KEY, () => Infinity);
const PAGE = PAGE_HEADER['X-Page'];

/** By account and chat, as they were read last. */
const known = new Map<string, Record<string, KeptDraft[]>>();
const changed = createBus();
export const onDraftsRead = changed.on;

export async function readDrafts(tag: string): Promise<Record<string, KeptDraft[]>> {
  const drafts = await draftLists.read(tag);
  known.set(tag, drafts);
  changed.emit();
  return drafts;
}

/** Reads them all at once, and again after other tabs have changed some. */
export async function followDrafts(tag: string): Promise<void> {
  const changedElsewhere = watchOtherTabs(KEY + tag);
  onActivity((now) => {
    if (now === 'active' && changedElsewhere()) void readDrafts(tag);
  });
  await readDrafts(tag);
}

/** The newest words for a sent message that its author has to save again or drop. */
export function unsavedChangeIn(key: string): string | undefined {
  const drafts = known.get(tagOf(key))?.[key] ?? [];
  return drafts.flatMap((draft) => changesOf(draft, draft.page === PAGE ? draft.underWay : [])).at(-1);
}

/** The keys of an account's chats in which the new words of a message are on their way or unsaved. */
export function chatsWithChanges(tag: string): string[] {
  const chats = Object.entries(known.get(tag) ?? {});
  return chats.flatMap(([key, drafts]) => (drafts.some((draft) => changesOf(draft).length > 0) ? [key] : []));
}

function changesOf({ unsaved = [], editing, isBack, text }: Draft, without: string[] = []): string[] {
  const waiting = unsaved.flatMap(([id, { words }]) => (without.includes(id) ? [] : [words]));
  return editing && isBack && written(text) ? [...waiting, text] : waiting;
}
