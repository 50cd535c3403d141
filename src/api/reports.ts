import type { CommentKind } from '#/contract/comments';
import type { ReportReason } from '#/contract/reports';
import { shownText } from '#/crypto/tables';
import { post } from './request';

/**
 * Reports of content and people, and messages to the support team. `shots`: media ids of screenshots;
 * `client_id`: the same in every try to send one.
 */
export const reports = {
  postReport: (
    token: string,
    post_id: string,
    reason: ReportReason,
    detail = '',
    shots: string[] = [],
    client_id?: string,
  ) => post('/posts/report', { token, post_id, reason, detail, shots, client_id }),
  visualReport: (
    token: string,
    post_id: string,
    reason: ReportReason,
    detail = '',
    shots: string[] = [],
    client_id?: string,
  ) => post('/visual/report', { token, post_id, reason, detail, shots, client_id }),
  reportUser: (
    token: string,
    username: string,
    reason: ReportReason,
    detail = '',
    shots: string[] = [],
    client_id?: string,
  ) => post('/user/report', { token, username, reason, detail, shots, client_id }),
  /** A direct message may be sealed, so its report carries what this phone showed. */
  reportMessage: (
    token: string,
    kind: string,
    message_id: string,
    reason: ReportReason,
    detail = '',
    shots: string[] = [],
    client_id?: string,
  ) =>
    post('/message/report', {
      token,
      kind,
      message_id,
      reason,
      detail,
      shots,
      client_id,
      snapshot: kind === 'dm' ? shownText(message_id) : undefined,
    }),
  reportComment: (
    token: string,
    kind: CommentKind,
    comment_id: string,
    reason: ReportReason,
    detail = '',
    shots: string[] = [],
    client_id?: string,
  ) => post('/comment/report', { token, kind, comment_id, reason, detail, shots, client_id }),

  supportCreate: (token: string, text: string, shots: string[] = [], client_id?: string) =>
    post('/support/create', { token, text, shots, client_id }),
  supportMine: (token: string) => post('/support/mine', { token }),
};
