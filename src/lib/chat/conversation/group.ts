import { shorten } from '#/shared/cutText';
import { gifPreviewText } from '#/shared/gifToken';
import { social } from '#/social';
import { LOW_END } from '../../device';
import { chatList } from '../list/chatList';
import { groupThreadKey } from '../threadCache';
import type { ChatAdapter, ChatRules, OpenChat } from './adapter';
import type { GroupHead } from './types';

const FIRST_ROWS = 40;
const PAGE_ROWS = 200;
const OLDER_ROWS = 60;
const CLOCKS_APART_S = 5;
const PREVIEW_UNITS = 70;
const CALL_EVERY_MS = 6_000;

export const GROUP_RULES: ChatRules = {
  textUnits: 1_000,
  firstLoad: { empty: 0, kept: 600 },
  secondLoad: { after: 'reply', ms: 900 },
  pollEvery: LOW_END ? 4_500 : 2_500,
  pollsPolitely: false,
  loadRetries: 0,
  endsWhenMissing: "You're no longer in this group",
  fullPage: { first: FIRST_ROWS, later: PAGE_ROWS },
  missingStays: 0,
  textTimeout: Infinity,
  failed: 'returns',
  retryEvery: 0,
  picksInTurn: true,
  onePickAtATime: false,
  filesQuote: true,
  galleryVideo: Infinity,
  readsSizes: false,
  pickerFailed: "Couldn't open the gallery",
  typesInOrder: false,
  tellsRefusals: false,
};

let count = 0;

/** A chat of many. */
export function groupAdapter(token: string, me: string, group_id: string): ChatAdapter<GroupHead> {
  return {
    key: groupThreadKey(token, group_id),
    token,
    username: me,
    rules: GROUP_RULES,
    head: { group: null, members: [], call: null },
    newId: () => `tmp_${Date.now()}_${(count += 1)}`,

    async load({ first, peek }) {
      const page = await social.groupOpen(token, group_id, 0, first ? FIRST_ROWS : PAGE_ROWS, peek);
      const { group, members, messages, rawOldest } = page;
      const { theme, font } = group;
      const clearedTo = page.cleared_to;
      return { messages, rawOldest, dropped: 0, clearedTo, head: { group, members }, theme, font };
    },
    async older(before) {
      const { messages, rawOldest } = await social.groupOpen(token, group_id, 0, OLDER_ROWS, true, before);
      return { messages, rawOldest, dropped: 0, head: {} };
    },

    async send({ client_id, kind, text, reply, duration_s, alb }, file) {
      const isText = kind === 'text';
      const { message } = await social.groupSend(token, group_id, text, {
        client_id,
        ...(!isText && { kind, duration_s, album: alb }),
        ...file,
        reply_to: reply?.id,
      });
      return { message };
    },
    claims: (own, row) =>
      own.kind === 'text' &&
      row.kind === 'text' &&
      own.text === row.text &&
      row.created_at >= own.created_at - CLOCKS_APART_S,

    like: (id, on) => social.groupLike(token, group_id, id, on),
    react: (id, emoji) => social.groupReact(token, group_id, id, emoji),
    unsend: (id) => social.groupUnsend(token, group_id, id),
    unsendCleared: (clientId) => social.groupUnsendSent(token, group_id, clientId),
    typing: (stop) => social.groupTyping(token, group_id, stop),

    listId: () => group_id,
    preview(rows) {
      const row = rows.at(-1);
      if (row?.kind !== 'text' || row.unsent || !row.text) return null;
      const author = row.from === 'me' ? 'You' : row.sender?.name || row.sender?.username;
      const text = shorten(gifPreviewText(row.text), PREVIEW_UNITS);
      return { preview: author ? `${author}: ${text}` : text, row };
    },
    title: ({ group }) =>
      (
        group ??
        chatList(token)
          .get()
          .groups.find((row) => row.group_id === group_id)
      )?.name ?? '',
    quoteName: ({ sender }) => sender?.name || sender?.username || 'Someone',

    fromCache: ({ group = null, members = [] }) => ({ group, members }),
    toCache: ({ group, members }) => (group ? { group, members } : {}),
    follow: (chat) => followCall(token, group_id, chat),
  };
}

/** Whether a call runs in the group, for the banner that leads into it. */
function followCall(token: string, groupId: string, chat: OpenChat<GroupHead>): () => void {
  let isOpen = true;
  async function ask() {
    const call = await social.groupCallState(token, groupId).catch(() => null);
    const { call: before } = chat.get().head;
    if (isOpen && call && JSON.stringify(call) !== JSON.stringify(before)) chat.patchHead({ call });
  }
  void ask();
  const timer = setInterval(() => void ask(), CALL_EVERY_MS);
  return () => {
    isOpen = false;
    clearInterval(timer);
    chat.patchHead({ call: null });
  };
}
