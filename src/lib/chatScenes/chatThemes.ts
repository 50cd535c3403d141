import { WALLPAPERS } from '#/art/wallpapers';
import { SCENES } from './catalogue';

/** How a chat is dressed. The server keeps its id with the chat. */
export interface ChatTheme {
  id: string;
  name: string;
  /** Of a gradient; of a picture its paper, twice; null for the app's own background. */
  colors: readonly [string, string, ...string[]] | null;
  dark: boolean;
  /** Of a dark gradient that is light somewhere: white words need a ground of their own there. */
  bright?: true;
  /** A picture lies behind the messages: a printed paper, unless it is one of the next two. */
  art?: true;
  scene?: true;
  photo?: true;
  /** Shown where a chat has it, and offered no more. */
  legacy?: boolean;
}

/** Colours over the background of a chat that has a look of its own. */
export interface ThemeInk {
  otherBubble: string;
  otherText: string;
  pill: string;
  pillText: string;
}

const DEFAULT: ChatTheme = { id: 'default', name: 'Default', colors: null, dark: false };

export const CHAT_THEMES: readonly ChatTheme[] = [
  DEFAULT,
  light('sunset', 'Sunset', '#ff9a9e', '#fad0c4', '#fbc2eb'),
  light('peach', 'Peach', '#ffecd2', '#fcb69f'),
  light('blush', 'Blush', '#ee9ca7', '#ffdde1'),
  light('candy', 'Cotton Candy', '#d9a7c7', '#fffcdc'),
  light('sky', 'Clear Sky', '#a1c4fd', '#c2e9fb'),
  light('mint', 'Mint', '#a8edea', '#fed6e3'),
  light('seafoam', 'Seafoam', '#43e97b', '#38f9d7'),
  light('golden', 'Golden Hour', '#f6d365', '#fda085'),
  light('coral', 'Coral Reef', '#ff6e7f', '#bfe9ff'),
  light('lavender', 'Lavender', '#b993d6', '#8ca6db'),
  dark('grape', 'Grape Soda', '#6a11cb', '#2575fc'),
  dark('violet', 'Violet', '#4776e6', '#8e54e9'),
  bright('lava', 'Lava', '#ff512f', '#dd2476'),
  bright('ember', 'Ember', '#f83600', '#f9d423'),
  bright('neon', 'Neon City', '#fc466b', '#3f5efb'),
  bright('aurora', 'Aurora', '#00c3ff', '#4361ee', '#7209b7'),
  bright('forest', 'Deep Forest', '#134e5e', '#71b280'),
  bright('ocean', 'Deep Ocean', '#2e3192', '#1bffff'),
  dark('midnight', 'Midnight', '#0f2027', '#203a43', '#2c5364'),
  dark('space', 'Deep Space', '#000428', '#004e92'),
  dark('charcoal', 'Charcoal', '#232526', '#414345'),
];

function light(id: string, name: string, ...colors: [string, string, ...string[]]): ChatTheme {
  return { id, name, colors, dark: false };
}

function dark(id: string, name: string, ...colors: [string, string, ...string[]]): ChatTheme {
  return { id, name, colors, dark: true };
}

function bright(...look: Parameters<typeof dark>): ChatTheme {
  return { ...dark(...look), bright: true };
}

const scenes = SCENES.map(({ paper, ...scene }): ChatTheme => ({
  ...scene,
  colors: [paper, paper],
  art: true,
  scene: true,
}));
const papers = WALLPAPERS.map(({ paper, ...wallpaper }): ChatTheme => ({
  ...wallpaper,
  colors: [paper, paper],
  art: true,
}));

/** Of a chat with a photo of this phone behind it, whatever the server keeps. */
export const PHOTO_THEME: ChatTheme = {
  id: '__photo',
  name: 'Your photo',
  colors: ['#000000', '#000000'],
  dark: true,
  art: true,
  photo: true,
};

/** What is offered. All others go on showing where a chat has them. */
export const PICKER_THEMES: readonly ChatTheme[] = [DEFAULT, ...scenes.filter(({ legacy }) => !legacy)];

const byId = new Map([...papers, ...scenes, ...CHAT_THEMES, PHOTO_THEME].map((theme) => [theme.id, theme]));

/** Other people set these ids: one that is unknown here gives the default look. */
export function chatTheme(id: string | null | undefined): ChatTheme {
  return byId.get(id ?? '') ?? DEFAULT;
}

const WHITE = '#ffffff';
const INK = {
  art: {
    dark: ink('rgba(24,22,30,0.86)', WHITE, 'rgba(0,0,0,0.55)', WHITE),
    light: ink('rgba(255,255,255,0.96)', '#141414', 'rgba(255,255,255,0.85)', '#1a1a1a'),
  },
  gradient: {
    dark: ink('rgba(255,255,255,0.16)', WHITE, 'rgba(0,0,0,0.30)', WHITE),
    light: ink('rgba(255,255,255,0.92)', '#141414', 'rgba(0,0,0,0.14)', '#1a1a1a'),
  },
};

function ink(otherBubble: string, otherText: string, pill: string, pillText: string): ThemeInk {
  return { otherBubble, otherText, pill, pillText };
}

/** null where the app's own colours do. */
export function themeInk(theme: ChatTheme | null | undefined): ThemeInk | null {
  if (!theme?.colors) return null;
  return INK[theme.art || theme.bright ? 'art' : 'gradient'][theme.dark ? 'dark' : 'light'];
}
