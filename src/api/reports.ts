import type { CommentKind } from '#/contract/comments';
import type { ReportReason } from '#/contract/reports';
import type { Named } from '#/contract/user';
import { shownText } from '#/crypto/tables';
import { named } from './named';
import { post } from './request';

/** `shots`: media ids of screenshots; the ids as in `ReportWords`. */
type Report = [
  reason: ReportReason,
  detail?: string,
  shots?: string[],
  client_id?: string,
  author_id?: string,
];

const fields = ([reason, detail = '', shots = [], client_id, author_id]: Report) => ({
  reason,
  detail,
  shots,
  client_id,
  author_id,
});

/** Reports of content and people, and messages to the support team. */
export const reports = {
  postReport: (token: string, post_id: string, ...report: Report) =>
    post('/posts/report', { token, post_id, ...fields(report) }),
  visualReport: (token: string, post_id: string, ...report: Report) =>
    post('/visual/report', { token, post_id, ...fields(report) }),
  reportUser: (token: string, whom: Named, ...report: Report) =>
    post('/user/report', { token, ...named(whom), ...fields(report) }),
  /** A direct message may be sealed, so its report carries what this phone showed. */
  reportMessage: (token: string, kind: string, message_id: string, ...report: Report) =>
    post('/message/report', {
      token,
      kind,
      message_id,
      ...fields(report),
      snapshot: kind === 'dm' ? shownText(message_id) : undefined,
    }),
  reportComment: (token: string, kind: CommentKind, comment_id: string, ...report: Report) =>
    post('/comment/report', { token, kind, comment_id, ...fields(report) }),

  supportCreate: (token: string, text: string, shots: string[] = [], client_id?: string) =>
    post('/support/create', { token, text, shots, client_id }),
  supportMine: (token: string) => post('/support/mine', { token }),
};
