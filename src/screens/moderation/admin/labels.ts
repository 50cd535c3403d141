import type { AdminReport, EscalationResult, ReportedKind } from '#/contract/admin';
import type { ReportReason } from '#/contract/reports';
import { CHILD_SAFETY_SITE } from '#/config';

/** Shorter than the reasons that the form for reports offers. */
const REPORT_REASON_LABELS = new Map<string, string>(
  Object.entries({
    nudity_or_sexual_content: 'Sexual / inappropriate',
    violence_or_dangerous_content: 'Violence / dangerous',
    bullying_or_harassment: 'Harassment / bullying',
    hate_speech_or_symbols: 'Hate speech',
    spam_or_scam: 'Spam / scam',
    self_harm: 'Self-harm',
    pretending_to_be_someone: 'Impersonation',
    child_safety: 'CHILD SAFETY',
    something_else: 'Other',
  } satisfies Record<ReportReason, string>),
);
const CONTENT_KIND_LABELS = new Map<string, string>(
  Object.entries({
    voice: 'Voice post',
    moment: 'Moment',
    comment_voice: 'Comment (voice post)',
    comment_moment: 'Comment (Moment)',
    comment_story: 'Comment (story)',
    story: 'Story',
    note: 'Note',
    chat: 'Chat message',
    user: 'Account',
  } satisfies Record<ReportedKind, string>),
);

export const reasonLabel = (reason: string) => REPORT_REASON_LABELS.get(reason) ?? reason;
export const kindLabel = (kind: string | undefined) => CONTENT_KIND_LABELS.get(kind ?? '');

/** What was reported, on a row of the queue. */
export function contentLabel({
  content_kind,
  post_id,
}: Pick<AdminReport, 'content_kind' | 'post_id'>): string {
  return kindLabel(content_kind) ?? (post_id ? 'Post' : 'Account');
}

export const quoted = (text: string) => `“${text}”`;

export function dateTime(until: number): string {
  return new Date(until * 1000).toLocaleString();
}

export function escalationText({ banned_username, emailed_ok, notified_email }: EscalationResult): string {
  const report = emailed_ok
    ? `emailed to ${notified_email}.`
    : `saved for ${notified_email} (the email did not confirm — check it manually in the incident log).`;
  return `@${banned_username} was permanently banned and an NCMEC-ready report was ${report}  File it at ${CHILD_SAFETY_SITE} if you haven’t already.`;
}
