import type { CommentKind } from '#/contract/comments';
import type { ReportReason } from '#/contract/reports';
import type { Named } from '#/contract/user';
import { social } from '#/social';

/** What is reported. The first of comment, message, post and account that is named counts. */
export interface ReportTarget {
  commentId?: string;
  commentKind?: CommentKind;
  messageId?: string;
  /** The other photos of an album: each is a message of its own. */
  albumIds?: string[];
  /** "dm" when absent. */
  messageKind?: string;
  postId?: string;
  /** "moment" when `postId` names a Moment. */
  kind?: string;
  /** Also whose post or comment it is. */
  person?: Named;
  /** For the texts only. */
  displayName?: string;
}

export type Reported = 'comment' | 'message' | 'moment' | 'voice' | 'account';

export function reportedKind({ commentId, messageId, postId, kind }: ReportTarget): Reported {
  if (commentId) return 'comment';
  if (messageId) return 'message';
  if (postId) return kind === 'moment' ? 'moment' : 'voice';
  return 'account';
}

const NOUNS = { comment: 'comment', message: 'message', moment: 'post', voice: 'post', account: 'account' };
export const nounOf = (target: ReportTarget) => NOUNS[reportedKind(target)];

export const REPORT_REASONS: readonly (readonly [key: ReportReason, label: string])[] = [
  ['child_safety', 'Child safety concern (a minor is being harmed or sexualised)'],
  ['nudity_or_sexual_content', 'Nudity or sexual content'],
  ['violence_or_dangerous_content', 'Violence or dangerous content'],
  ['bullying_or_harassment', 'Bullying or harassment'],
  ['hate_speech_or_symbols', 'Hate speech or symbols'],
  ['spam_or_scam', 'Spam or scam'],
  ['self_harm', 'Suicide or self-harm'],
  ['pretending_to_be_someone', 'Pretending to be someone else'],
  ['something_else', 'Something else'],
];

export function shotsRule(target: ReportTarget, reason: ReportReason | null): string {
  if (reason === 'child_safety') return 'optional (please do not screenshot child abuse material)';
  return reportedKind(target) === 'message'
    ? 'required — show the conversation so we can see it properly'
    : 'required';
}

/** What is missing before a report can go out; "" for nothing. */
export function whatIsMissing(target: ReportTarget, reason: ReportReason | null, shots: number): string {
  if (!reason) return 'Pick a reason first.';
  if (shots > 0 || reason === 'child_safety') return '';
  return reportedKind(target) === 'message'
    ? 'Add a screenshot of the chat so we can see what happened.'
    : 'Add at least one screenshot so we can review it.';
}

export function sendReport(
  token: string,
  target: ReportTarget,
  reason: ReportReason,
  detail: string,
  shots: string[],
  clientId: string,
): Promise<unknown> {
  const { commentId = '', commentKind = 'comment_voice', messageId = '', messageKind = 'dm' } = target;
  const { albumIds = [], postId = '', person = { username: '' } } = target;
  const says = [reason, detail.trim(), shots] as const;
  const words = [...says, clientId] as const;
  const ofTheirs = [...words, person.user_id] as const;
  switch (reportedKind(target)) {
    case 'comment':
      return social.reportComment(token, commentKind, commentId, ...ofTheirs);
    case 'message':
      return Promise.all([
        social.reportMessage(token, messageKind, messageId, ...words),
        // Other reports have screenshots. Here the team would see the album's first photo alone.
        ...(reason === 'child_safety' ? albumIds : []).map((id) =>
          social.reportMessage(token, messageKind, id, ...says, `${clientId}-${id}`),
        ),
      ]);
    case 'moment':
      return social.visualReport(token, postId, ...ofTheirs);
    case 'voice':
      return social.postReport(token, postId, ...ofTheirs);
    case 'account':
      return social.reportUser(token, person, ...words);
  }
}
