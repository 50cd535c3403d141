import type { AdminReport, ReportedKind } from '#/contract/admin';
import type { ReportReason } from '#/contract/reports';
import type { ContentItem } from '../content';
import type { Step } from '../db';
import { KEPT_STEP } from '../media/kept';
import type { Account } from '../sessions';

/** Names stand beside the ids: a report outlives the account that it is about. */
export interface ReportRow {
  id: string;
  kind: ReportedKind;
  /** null for an account, unless it is reported for something that had been deleted. */
  content_id: string | null;
  target_id: string;
  target: string;
  target_name: string;
  reporter_id: string;
  reporter: string;
  reason: ReportReason;
  detail: string;
  shots: string;
  /** What the reporter's phone showed of a message. */
  snapshot: string;
  /** The message's own words when it was reported. */
  words: string;
  /** What was reported, as it was then: a `ContentItem`. null in old reports. */
  item: string | null;
  status: 'open' | 'dismissed' | 'suspended' | 'escalated';
  created_at: number;
}

/** Whatever is no child-safety report. The index of the queue has this and the next one as they stand here. */
export const IS_OTHER = "(reason <> 'child_safety')";
/** In bytes. */
export const WORDS_LENGTH = '(octet_length(detail) + octet_length(snapshot))';
/** What is counted as one. An album is reported photo by photo: the others' `client_id` is the first one's and their id. */
export const COMPLAINT = "reporter_id || coalesce(replace(client_id, '-' || content_id, ''), id)";

const IN_LISTS = [
  ...['id', 'kind', 'content_id', 'target_id', 'target', 'target_name', 'reporter_id', 'reporter'],
  ...['reason', 'detail', 'snapshot', 'created_at'],
];
export const LISTED = IN_LISTS.map((column) => `reports.${column}`).join();
/** A report in a list. What it is about may be long, and is read with each report alone. */
export type ListedReport = Omit<ReportRow, 'item' | 'words' | 'shots' | 'status'>;

export const REPORT_STEPS: Step[] = [
  {
    name: 'reports',
    sql: `
      CREATE TABLE reports (
        id TEXT PRIMARY KEY,
        kind TEXT NOT NULL,
        content_id TEXT,
        target_id TEXT NOT NULL,
        target TEXT NOT NULL,
        target_name TEXT NOT NULL,
        reporter_id TEXT NOT NULL,
        reporter TEXT NOT NULL,
        reason TEXT NOT NULL,
        detail TEXT NOT NULL,
        shots TEXT NOT NULL,
        snapshot TEXT NOT NULL,
        status TEXT NOT NULL DEFAULT 'open',
        created_at REAL NOT NULL
      );
      CREATE INDEX reports_status ON reports (status, created_at);
      CREATE INDEX reports_target ON reports (target_id);
    `,
  },
  {
    name: 'reports: words of messages',
    sql: `
      ALTER TABLE reports ADD COLUMN words TEXT NOT NULL DEFAULT '';
      UPDATE reports SET words = snapshot;
    `,
  },
  {
    name: 'reports: ids of their senders',
    sql: `
      ALTER TABLE reports ADD COLUMN client_id TEXT;
      CREATE UNIQUE INDEX reports_client ON reports (reporter_id, client_id) WHERE client_id IS NOT NULL;
    `,
  },
  { name: 'reports: what they are about', sql: 'ALTER TABLE reports ADD COLUMN item TEXT;' },
  KEPT_STEP,
  {
    name: 'reports: what each person has reported',
    sql: 'CREATE INDEX reports_reporter ON reports (reporter_id, kind, content_id);',
  },
  {
    name: 'reports: their places in the queue',
    // In the order in which the queue looks through them, with all that it needs: the reports themselves are long.
    sql: `
      CREATE INDEX reports_queue ON reports (status, reporter_id, (reason <> 'child_safety'), created_at DESC, target_id,
        id, (octet_length(detail) + octet_length(snapshot)));
      DROP INDEX reports_status;
    `,
  },
];

export type Named = Pick<Account, 'id' | 'username' | 'name' | 'suspended_reason'>;

export function isChildSafety({ reason }: Pick<ReportRow, 'reason'>): boolean {
  return reason === 'child_safety';
}

export function itemOf({ item }: Pick<ReportRow, 'item'>): ContentItem | null {
  return item === null ? null : (JSON.parse(item) as ContentItem);
}

/** People are told by their present names: somebody else may have taken the old ones. */
export function toAdminReport(
  row: ListedReport,
  target: Named | undefined,
  reporter: Named | undefined,
): AdminReport {
  const isPost = row.kind === 'voice' || row.kind === 'moment';
  return {
    id: row.id,
    reason: row.reason,
    child_safety: isChildSafety(row),
    content_kind: row.kind,
    post_id: isPost ? row.content_id : null,
    target: target?.username ?? row.target,
    target_name: target?.name ?? row.target_name,
    target_banned: target?.suspended_reason != null,
    // Nobody gets out of a child-safety report by deleting their account.
    target_is_account: target !== undefined || isChildSafety(row),
    reporter: reporter?.username ?? row.reporter,
    snapshot: row.kind === 'chat' ? row.snapshot : '',
    detail: row.detail,
    created_at: row.created_at,
  };
}
