import { GIF_MEDIA } from './gifService';

/** An animated picture that is a message's whole text: "[[giphy:<id>:<height / width>:<g or s>]]". */
export interface Gif {
  id: string;
  /** Height divided by width. */
  ar: number;
  sticker: boolean;
  url: string;
}

const TOKEN = /^\[\[giphy:([A-Za-z0-9]{4,40}):(\d{1,2}(?:\.\d{1,2})?):([gs])\]\]$/;

export function parseGif(text: unknown): Gif | null {
  const match = typeof text === 'string' ? TOKEN.exec(text.trim()) : null;
  if (!match) return null;
  const [, id = '', ratio, kind] = match;
  return {
    id,
    ar: Number(ratio) || 1,
    sticker: kind === 's',
    url: `${GIF_MEDIA}/media/${id}/giphy.gif`,
  };
}

/** What lists and quotes show for a message's text. */
export function gifPreviewText<T>(text: T): T | string {
  const gif = parseGif(text);
  if (!gif) return text;
  return gif.sticker ? 'Sticker' : 'GIF';
}

export function gifToken(gif: { id: string; w?: number; h?: number }, sticker: boolean): string {
  const ratio = Math.min(3, Math.max(0.3, (gif.h || 1) / (gif.w || 1)));
  return `[[giphy:${gif.id}:${ratio.toFixed(2)}:${sticker ? 's' : 'g'}]]`;
}
