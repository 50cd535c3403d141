import { chatFont } from '#/lib/chat/chatFonts';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { chatTheme } from '#/lib/chatScenes/chatThemes';
import { fromLeft } from '#/lib/fromLeft';
import { fmtMs } from '#/lib/voice/audio';

const FONT = 'font:';

export const isFontChange = ({ text }: Pick<ChatRow, 'text'>) => text.startsWith(FONT);

/** Told in the middle of the chat, in a sentence that names whoever did it. */
export const isService = ({ kind }: Pick<ChatRow, 'kind'>) =>
  kind === 'call' || kind === 'nickname' || kind === 'theme';

type Told = Pick<ChatRow, 'kind' | 'from' | 'text' | 'sender' | 'duration_s'>;

/** What a row says of a name, a look or a call. */
export function serviceText({ kind, from, text, sender, duration_s }: Told): string {
  const who = from === 'me' ? 'You' : sender?.name || 'They';
  if (kind === 'call') {
    const length = duration_s > 0 ? ` · ${fmtMs(duration_s * 1000)}` : '';
    return (text || 'Call') + length;
  }
  if (kind === 'nickname') {
    if (from === 'me') return text ? `You set a nickname: “${text}”` : 'You removed the nickname';
    return fromLeft(text ? `${who} set your nickname to “${text}”` : `${who} removed your nickname`);
  }
  if (isFontChange({ text }))
    return fromLeft(`${who} set the chat font to ${chatFont(text.slice(FONT.length)).name}`);
  if (text === 'default') return fromLeft(`${who} reset the chat theme`);
  return fromLeft(`${who} set the chat theme to ${chatTheme(text).name}`);
}
