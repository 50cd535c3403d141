import { useLayoutEffect, useRef, type RefObject } from 'react';
import { Animated, Easing, type View } from 'react-native';
import { createStore } from '#/lib/store';
import { NATIVE } from '#/platform/motion';
import { measureInFrame, type ScreenRect } from '../measure';

/** What the page around the card is moved and scaled by, about its top edge. */
export interface LiftPlan {
  ty: number;
  scale: number;
}

/** The part of the window in which the card must show, and extra room above the card. */
export interface LiftBand {
  top: number;
  bottom: number;
  pad?: number;
}

const EASE = { easing: Easing.out(Easing.cubic), useNativeDriver: NATIVE };
const SMALLEST = 0.45;
/** How far below the band the page must reach, to lie behind the sheet's round corners. */
const BEHIND_SHEET = 34;
/** By then a closing sheet has gone, and has taken the page along. */
const SHEET_GONE_MS = 280;

/** The page's vertical offset, which isn't scaled, and its scale. */
export const liftY = new Animated.Value(0);
export const liftScale = new Animated.Value(1);

/** How far a sheet is up, from 0 to 1. */
export type SheetUp = ReturnType<Animated.Value['interpolate']>;

/** The sheet that the page makes room for: whatever takes it down brings the page back in step. */
export const liftingSheet = createStore<SheetUp | null>(null);

/** The newest is on top of the others, and has the card. */
const hosts: RefObject<View | null>[] = [];
let lifted = false;
/** Counts drops: a card measured only after its sheet has closed stays where it is. */
let drops = 0;

export function addLiftHost(host: RefObject<View | null>): () => void {
  hosts.push(host);
  return () => void hosts.splice(hosts.indexOf(host), 1);
}

/** The ref of a view that the two values move. */
export function useLiftHost(): RefObject<View | null> {
  const host = useRef<View>(null);
  useLayoutEffect(() => addLiftHost(host), []);
  return host;
}

/** How the page must move so that the card shows in the band; null when there is nothing to go by. */
export async function planLift(card: View | null, band: LiftBand): Promise<LiftPlan | null> {
  const [cardRect, host] = await Promise.all([
    measureInFrame(card),
    measureInFrame(hosts.at(-1)?.current ?? null),
  ]);
  if (!card || !cardRect || !host) return null;
  const cut = cutOff(card);
  const shown = { ...cardRect, y: cardRect.y + cut.top, h: cardRect.h - cut.top - cut.bottom };
  if (shown.h <= 0) return null;
  const pad = cut.top > 0 ? 0 : Math.min(band.pad ?? 0, Math.max(0, shown.y - host.y));
  const { scale, ty } = liftInto(shown, host, { ...band, pad });
  const reach = band.bottom + BEHIND_SHEET - (host.y + host.h * scale);
  return { scale, ty: Math.max(ty, Math.min(0, reach)) };
}

/** How much of a view's upper and lower end the list and the pages around it hide. */
function cutOff(view: View): { top: number; bottom: number } {
  const own = view.getBoundingClientRect();
  const cut = { top: 0, bottom: 0 };
  for (let around = view.parentElement; around; around = around.parentElement) {
    const { top, bottom, height } = around.getBoundingClientRect();
    if (height === 0) continue;
    cut.top = Math.max(cut.top, top - own.top);
    cut.bottom = Math.max(cut.bottom, own.bottom - bottom);
  }
  return cut;
}

export function liftInto(card: ScreenRect, shell: ScreenRect, { top, bottom, pad = 0 }: LiftBand): LiftPlan {
  const room = Math.max(80, bottom - top);
  const height = card.h + pad;
  const scale = height > room * 1.12 ? Math.max(SMALLEST, room / height) : 1;
  const ty = top - shell.y - (card.y - pad - shell.y) * scale;
  return { scale, ty: scale === 1 ? Math.min(0, ty) : ty };
}

/** With `sheet`, the page is moved only as far as that is up. */
export function runLift(plan: LiftPlan | null, sheet: SheetUp | null = null): void {
  if (!plan) return;
  lifted = true;
  liftingSheet.set(sheet);
  move(plan, 260);
}

export async function liftFor(card: View | null, band: LiftBand, sheet?: SheetUp): Promise<void> {
  const before = drops;
  const plan = await planLift(card, band);
  if (drops === before) runLift(plan, sheet);
}

/** To be called as the sheet begins to close. */
export function dropLift(): void {
  drops += 1;
  if (!lifted) return;
  lifted = false;
  move({ ty: 0, scale: 1 }, 240, liftingSheet.get() ? SHEET_GONE_MS : 0);
}

function move({ ty, scale }: LiftPlan, duration: number, delay = 0): void {
  Animated.parallel([
    Animated.timing(liftY, { toValue: ty, duration, delay, ...EASE }),
    Animated.timing(liftScale, { toValue: scale, duration, delay, ...EASE }),
  ]).start();
}
