import type { DmChat, GroupChat } from '#/contract/chat';

/** The newest text of a chat as the chat itself has it: it is there before any list tells of it. */
export interface ChatPreview {
  preview: string;
  /** When it was written, in Unix seconds. */
  at: number;
  /** The server may not have it yet. */
  sending: boolean;
  /** The last load of the list that had begun when it was put here. */
  afterLoad: number;
}

/** A list that was asked for later knows better: the text may have been taken back since. */
export function isOutdated({ sending, afterLoad }: ChatPreview, appliedLoad: number): boolean {
  return !sending && appliedLoad > afterLoad;
}

export function withPreview<Row extends DmChat | GroupChat>(row: Row, stored: ChatPreview | undefined): Row {
  if (!stored || stored.at < (row.last_at || 0)) return row;
  if (row.preview === stored.preview && row.last_at === stored.at) return row;
  return { ...row, preview: stored.preview, last_at: stored.at };
}
