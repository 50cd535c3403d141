import type { TouchAnchor } from '#/lib/touchAnchor';

export const BAR_H = 98;
const WIDEST = 330;
const BASE = 58;
const RISE = 20;
const STEPS = 28;

export interface Arch {
  width: number;
  /** Diameter of the discs. */
  disc: number;
  /** Middles of the five emojis and the plus. */
  middles: { x: number; y: number }[];
  /** The long band beneath all, and the short one beneath the middle four. */
  outer: string;
  inner: string;
}

/** The bar arches over the message; it gets narrower in a narrow window. */
export function reactionArch(windowWidth: number): Arch {
  const width = Math.min(windowWidth - 24, WIDEST);
  const disc = Math.max(34, Math.min(40, Math.floor((width - 16) / 6.4)));
  const most = disc < 38 ? 7 : 9;
  const gap = Math.max(3, Math.min(most, Math.floor((width - 2 * (disc + 14) - 4 * disc) / 5)));
  const inside = 4 * disc + 5 * gap;
  const side = (width - inside) / 2;
  const y = (x: number) => BASE - RISE * (1 - ((2 * x) / width - 1) ** 2);
  const places = [
    side / 2,
    ...[0, 1, 2, 3].map((index) => side + gap + disc / 2 + index * (disc + gap)),
    width - side / 2,
  ];
  return {
    width,
    disc,
    middles: places.map((x) => ({ x, y: y(x) })),
    outer: band(27, width - 27, 54, y),
    inner: band(side + 37, side + inside - 37, 74, y),
  };
}

function band(from: number, to: number, thickness: number, y: (x: number) => number): string {
  const radius = thickness / 2;
  const points = Array.from({ length: STEPS + 1 }, (_, index) => from + ((to - from) * index) / STEPS);
  const at = (x: number, aside: number) => `${x.toFixed(1)} ${(y(x) + aside).toFixed(1)}`;
  const above = points.map((x) => at(x, -radius)).join('L');
  const below = [...points].reverse().map((x) => at(x, radius));
  const arc = `A${radius} ${radius} 0 0 1 `;
  return `M${above}${arc}${below.join('L')}${arc}${at(from, -radius)}Z`;
}

interface Room {
  height: number;
  /** Insets of the window. */
  top: number;
  bottom: number;
}

/** Of the sheet that opens from the lower edge where no finger asked for a menu. */
function sheetHeight({ rows, groups }: Menu, bottom: number): number {
  return 60 + 51 * rows + 9 * groups + Math.max(14, bottom);
}

interface Menu {
  rows: number;
  groups: number;
}

/** Beside the menu that opens at the finger, where there is more room; without a finger above the message and the sheet. */
export function barTop(
  { height, top, bottom }: Room,
  anchor: TouchAnchor | null,
  menu: Menu,
  messageY: number | undefined,
): number {
  const first = top + 10;
  const last = height - bottom - 10;
  const place = () => {
    const aboveMessage = (messageY ?? 0.3 * height) - BAR_H - 12;
    if (menu.rows === 0) return aboveMessage;
    if (!anchor) return Math.min(aboveMessage, height - sheetHeight(menu, bottom) - 10 - BAR_H);
    const menuHeight = 66 + 50 * menu.rows + 10 * menu.groups;
    const isLow = anchor.y > 0.55 * height;
    const lowEnd = height - Math.max(bottom + 12, height - anchor.y - 18);
    const start = Math.max(first, isLow ? lowEnd - menuHeight : anchor.y - 18);
    const end = isLow ? lowEnd : start + menuHeight;
    return last - end - 10 <= start - 10 - first ? start - 10 - BAR_H : end + 10;
  };
  return Math.max(first, Math.min(last - BAR_H, place()));
}
