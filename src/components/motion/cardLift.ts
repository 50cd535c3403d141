import { useLayoutEffect, useRef, type RefObject } from 'react';
import { Animated, Easing, type View } from 'react-native';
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

/** The page's vertical offset, which isn't scaled, and its scale. */
export const liftY = new Animated.Value(0);
export const liftScale = new Animated.Value(1);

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
  const [cardRect, hostRect] = await Promise.all([
    measureInFrame(card),
    measureInFrame(hosts.at(-1)?.current ?? null),
  ]);
  return cardRect && hostRect ? liftInto(cardRect, hostRect, band) : null;
}

export function liftInto(card: ScreenRect, shell: ScreenRect, { top, bottom, pad = 0 }: LiftBand): LiftPlan {
  const room = Math.max(80, bottom - top);
  const height = card.h + pad;
  const scale = height > room * 1.12 ? Math.max(SMALLEST, room / height) : 1;
  const ty = top - shell.y - (card.y - pad - shell.y) * scale;
  return { scale, ty: scale === 1 ? Math.min(0, ty) : ty };
}

export function runLift(plan: LiftPlan | null): void {
  if (!plan) return;
  lifted = true;
  move(plan, 260);
}

export async function liftFor(card: View | null, band: LiftBand): Promise<void> {
  const before = drops;
  const plan = await planLift(card, band);
  if (drops === before) runLift(plan);
}

export function dropLift(): void {
  drops += 1;
  if (!lifted) return;
  lifted = false;
  move({ ty: 0, scale: 1 }, 240);
}

function move({ ty, scale }: LiftPlan, duration: number): void {
  Animated.parallel([
    Animated.timing(liftY, { toValue: ty, duration, ...EASE }),
    Animated.timing(liftScale, { toValue: scale, duration, ...EASE }),
  ]).start();
}
