/*
 * Sends what concerns groups and makes the replies readable where they can hold sealed content.
 * The list, a page and a message just sent are worked on after the reply; the other methods pass
 * their arguments on and return what comes. Sealed content is opened with a context made from the
 * group's id alone, so unlike in direct chats no peer has to be looked up. Pages of both kinds of
 * chat share the helpers for cutting, previews and reading.
 */
import type { Body } from '#/contract';
import type { GroupChat, GroupThread, MediaSecret } from '#/contract/chat';
import { groupContext } from '#/crypto/envelope';
import { adoptOwnMessage, decryptMessages, decryptPayload, textOf } from '#/crypto/messages';
import { whenReady } from '#/crypto/state';
import { listPreview, mediaMeta, messageText, readPage } from './chatPage';
import { postAgain } from './heldPages';
import { post } from './request';

/**
 * Without `group_id`, because `groupUpdate` spreads the changes after it and one in here would
 * replace it.
 */
type GroupChanges = Omit<Body<'/groups/update'>, 'group_id'>;

/** What a message to a group carries besides its text. */
export interface GroupSendOptions extends Omit<Body<'/groups/send'>, 'group_id' | 'text' | 'meta'> {
  /**
   * This and `album` don't go out under their own names: `groupSend` turns them into `meta`.
   */
  media_secret?: MediaSecret | null;
  album?: string | null;
}

export const groups = {
  async groupList(token: string): Promise<{ groups: GroupChat[] }> {
    const reply = await post('/groups/list', { token });
    const rows = reply.groups ?? [];
    // `readRow` doesn't wait for the keys itself, so this must come before it. A list without
    // sealed messages is shown without waiting.
    if (rows.some((group) => group.last?.enc)) await whenReady();
    return { ...reply, groups: await Promise.all(rows.map(readRow)) };
  },

  /** `before`: the `rawOldest` of the oldest page so far. Only a first page without `peek` marks the chat read. */
  async groupOpen(
    token: string,
    group_id: string,
    after = 0,
    limit = 200,
    peek = false,
    before: number | null = null,
  ): Promise<GroupThread> {
    // Null alone means the first page; a `before` of 0 asks for an older one.
    const isFirstPage = before === null;
    const body = { token, group_id, after, limit };
    // The name holds whatever changes the content of a first page, so that a page of 40 isn't
    // filled from the copy of one of 200. `peek` isn't in it: looking and opening share a copy.
    // Older pages are asked for without copies.
    const page = await (isFirstPage
      ? postAgain('/groups/open', { ...body, peek }, `${group_id} ${after} ${limit}`, ['messages', 'members'])
      : post('/groups/open', { ...body, peek: true, before }));
    // `rawOldest` counts messages that couldn't be read too. Otherwise a page of nothing but
    // unreadable ones would give no place to go on from.
    const { messages, rawOldest } = await readPage(page.messages, () => groupContext(group_id), isFirstPage);
    return { ...page, messages, rawOldest };
  },

  async groupSend(
    token: string,
    group_id: string,
    text: string,
    { media_secret, album, ...rest }: GroupSendOptions = {},
  ) {
    // The same cut text is sent and later put into the returned message, so the sender sees what
    // the others get: ' hi ' becomes 'hi' in both.
    const cut = messageText(text);
    // An album without a secret gives null, since there is no media to open.
    const meta = media_secret ? mediaMeta(media_secret, rest.kind, album) : null;
    const reply = await post('/groups/send', { token, group_id, text: cut, ...rest, meta });
    const { message } = reply;
    // `message.reply` is the message being answered, not the server's reply. If that quote is
    // sealed, the message has to be decrypted; otherwise the text and secret at hand are filled
    // in. Both change `message` in place, and so the `reply` returned below.
    if (message?.reply?.enc) await decryptMessages([message], groupContext(group_id));
    else if (message) adoptOwnMessage(message, { text: cut, media_secret });
    return reply;
  },

  groupCreate: (token: string, name: string, user_ids: string[], client_id?: string) =>
    post('/groups/create', { token, name, user_ids, client_id }),
  groupUpdate: (token: string, group_id: string, changes: GroupChanges) =>
    post('/groups/update', { token, group_id, ...changes }),
  groupAdd: (token: string, group_id: string, user_ids: string[]) =>
    post('/groups/add', { token, group_id, user_ids }),
  groupRemove: (token: string, group_id: string, user_id: string) =>
    post('/groups/remove', { token, group_id, user_id }),
  /** Keeps a member from writing for so many seconds; 0 lifts it. */
  groupMute: (token: string, group_id: string, user_id: string, seconds: number) =>
    post('/groups/mute', { token, group_id, user_id, seconds }),
  groupAdmin: (token: string, group_id: string, user_id: string, on = true) =>
    post('/groups/admin', { token, group_id, user_id, on }),
  /** Mutes my own notifications of it. */
  groupSilence: (token: string, group_id: string, on: boolean) =>
    post('/groups/silence', { token, group_id, on }),
  /** Clears my copy of the chat. */
  groupClear: (token: string, group_id: string, until?: number) =>
    post('/groups/clear', { token, group_id, until }),
  groupLeave: (token: string, group_id: string) => post('/groups/leave', { token, group_id }),
  /** For everyone. */
  groupDelete: (token: string, group_id: string) => post('/groups/delete', { token, group_id }),
  groupLook: (token: string, group_id: string, theme: string, font: string) =>
    post('/groups/look', { token, group_id, theme, font }),
  groupTyping: (token: string, group_id: string, stop = false) =>
    post('/groups/typing', { token, group_id, stop }),
  groupUnsend: (token: string, group_id: string, message_id: string) =>
    post('/groups/unsend', { token, group_id, message_id }),
  /** A message that may have arrived, by the id that the phone gave it. */
  groupUnsendSent: (token: string, group_id: string, client_id: string) =>
    post('/groups/unsend', { token, group_id, client_id }),
  groupLike: (token: string, group_id: string, message_id: string, on: boolean) =>
    post('/groups/like', { token, group_id, message_id, on }),
  /** Without an emoji the reaction is taken back. */
  groupReact: (token: string, group_id: string, message_id: string, emoji?: string | null) =>
    post('/groups/react', { token, group_id, message_id, emoji: emoji ?? '' }),
};

/**
 * Gives a row with a sealed last message its preview; other rows pass through unchanged. The
 * sealed part is taken off in either case below, so it doesn't reach the list.
 */
async function readRow(group: GroupChat): Promise<GroupChat> {
  if (!group.last?.enc) return group;
  const { enc, ...last } = group.last;
  // Sealed media gets no preview here, just its kind and the other plain fields.
  if (last.kind !== 'text') return { ...group, last };
  const text = textOf(await decryptPayload(groupContext(group.group_id), enc));
  // My own 'hi' reads 'You: hi', one from Bo 'Bo: hi'. The name is added after the shortening, so
  // the whole can be longer than a preview's 70 units.
  const author = last.from === 'me' ? 'You' : last.name;
  // Null means that no text came out of it; an empty preview then avoids 'Bo: null'.
  return { ...group, last, preview: text === null ? '' : `${author}: ${listPreview(text)}` };
}
