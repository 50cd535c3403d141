import type { MessageKind } from '#/contract/chat';

/** What quotes and the server's lists say of a message whose text isn't the message. */
export const QUOTE_LABELS: ReadonlyMap<MessageKind, string> = new Map([
  ['voice', 'Voice message'],
  ['image', 'Photo'],
  ['video', 'Video'],
  ['post', 'Voice post'],
  ['moment', 'Moment'],
  ['story', 'Story'],
]);
