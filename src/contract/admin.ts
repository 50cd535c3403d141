import type { MediaSecret } from './chat';
import type { CommentKind } from './comments';
import type { Nothing } from './index';
import type { ReportReason, SupportTicket } from './reports';

/** Content that an administrator can take down. */
export type TakedownKind = 'voice' | 'moment' | 'story' | 'note' | CommentKind;

export type ReportedKind = TakedownKind | 'chat' | 'user';

/** A running time-out; `until` in Unix seconds. */
export type TimeOut = { until: number } | null;

export interface AdminReport {
  id: string;
  reason: ReportReason;
  child_safety: boolean;
  content_kind: ReportedKind;
  post_id: string | null;
  /** The reported account: username and display name. */
  target: string;
  target_name: string;
  /** Suspended. */
  target_banned: boolean;
  /** The report can be escalated. */
  target_is_account: boolean;
  /** A username. */
  reporter: string;
  /** The text of a reported chat message, else "". */
  snapshot: string;
  /** The reporter's own words. */
  detail: string;
  created_at: number;
}

/** Fields by which an item's photo, video or recording is shown. */
export interface AdminMediaItem {
  id: string;
  media_id: string | null;
  media_kind?: 'audio' | 'video' | 'image';
  poster_id?: string | null;
  duration_s?: number;
  /** What opens the file of a chat message. */
  media_secret?: MediaSecret;
}

export interface ReportedContent extends AdminMediaItem {
  kind: ReportedKind;
  /** Not taken down yet. */
  exists: boolean;
  caption: string;
  text: string;
  /** The words of a recording. */
  transcript: string;
}

export interface AdminReportDetail {
  content: ReportedContent | null;
  target: {
    username: string;
    user_id?: string;
    banned: boolean;
    restricted: TimeOut;
    other_reports: number;
  };
  shots: string[];
}

export interface EscalationResult {
  banned_username: string;
  emailed_ok: boolean;
  notified_email: string;
}

export interface AdminStanding {
  banned: boolean;
  restricted: TimeOut;
}

export interface AdminUserOverview {
  user: AdminStanding;
  reports_against: number;
  note: (AdminMediaItem & { text: string }) | null;
  stories: AdminPost[];
  posts: AdminPost[];
  moments: AdminPost[];
  comments: AdminComment[];
}

export interface AdminPost extends AdminMediaItem {
  caption: string;
}

export interface AdminComment extends AdminMediaItem {
  kind: CommentKind;
  text: string;
}

export interface AdminUserRow {
  user_id: string;
  username: string;
  name: string;
  created_at: number;
  banned: boolean;
  restricted: TimeOut;
}

export interface AdminSupportTicket extends SupportTicket {
  user: { username: string };
}

/** `target` is a username. With a `user_id` it is that account, whatever it is called by now. */
interface Target {
  target: string;
  user_id?: string;
}

interface Measure extends Target {
  /** How the account stood when the measure was chosen: what a colleague has decided since isn't overruled. */
  seen?: AdminStanding;
}

/** A measure that answers a report is about whoever was reported. */
export interface AdminCalls {
  /** What is open. */
  '/admin/counts': { body: object; reply: { reports: number; support: number } };
  '/admin/reports': { body: { status: 'open' | 'dismissed' }; reply: { reports: AdminReport[] } };
  '/admin/report/detail': { body: { report_id: string }; reply: AdminReportDetail };
  '/admin/report/resolve': { body: { report_id: string; status: 'dismissed' }; reply: Nothing };
  '/admin/escalate_csae': { body: { report_id: string }; reply: EscalationResult };
  '/admin/takedown': { body: { kind: TakedownKind; id: string; reason: string }; reply: Nothing };
  '/admin/restrict': {
    /** `hours` may have a fraction. */
    body:
      | (Measure & { hours: number; reason: string; report_id: string | null; lift?: undefined })
      | (Measure & { lift: true });
    reply: Nothing;
  };
  '/admin/suspend': {
    body: Measure & { reason: string; on: boolean; report_id?: string | null };
    reply: Nothing;
  };
  '/admin/user': { body: Target; reply: AdminUserOverview };
  '/admin/users': {
    body: { q: string; filter: 'all' | 'restricted' | 'suspended'; offset: number };
    reply: { users: AdminUserRow[]; total: number; has_more: boolean };
  };
  '/admin/support/list': {
    body: { box: SupportTicket['status'] };
    reply: { tickets: AdminSupportTicket[] };
  };
  '/admin/support/reply': { body: { id: string; text: string }; reply: Nothing };
  '/admin/support/delete': { body: { id: string }; reply: Nothing };
}
