import type { CommentKind } from './comments';
import type { Nothing } from './index';
import type { Named } from './user';

export type ReportReason =
  | 'child_safety'
  | 'nudity_or_sexual_content'
  | 'violence_or_dangerous_content'
  | 'bullying_or_harassment'
  | 'hate_speech_or_symbols'
  | 'spam_or_scam'
  | 'self_harm'
  | 'pretending_to_be_someone'
  | 'something_else';

/** What every report carries; `shots` are media ids of screenshots. */
export interface ReportWords {
  reason: ReportReason;
  detail: string;
  shots: string[];
  /** The same in every try to send it. */
  client_id?: string;
  /** Whose post or comment it is, who may delete that before the report arrives. */
  author_id?: string;
}

/** A message to the support team. */
export interface SupportTicket {
  id: string;
  text: string;
  shots: string[];
  /** "sent" once it is answered. */
  status: 'pending' | 'sent';
  reply: string;
  replied_at: number | null;
  created_at: number;
}

export interface ReportCalls {
  '/posts/report': { body: ReportWords & { post_id: string }; reply: Nothing };
  '/visual/report': { body: ReportWords & { post_id: string }; reply: Nothing };
  '/user/report': { body: ReportWords & Named; reply: Nothing };
  '/message/report': {
    /** `snapshot`: the text that the reporter's phone showed, for direct messages. */
    body: ReportWords & { kind: string; message_id: string; snapshot?: string };
    reply: Nothing;
  };
  '/comment/report': { body: ReportWords & { kind: CommentKind; comment_id: string }; reply: Nothing };

  /** `client_id`: the same in every try to send it. */
  '/support/create': { body: { text: string; shots: string[]; client_id?: string }; reply: Nothing };
  '/support/mine': { body: object; reply: { tickets: SupportTicket[] } };
}
