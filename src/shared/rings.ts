/** An animated profile ring, earned by inviting friends. */
export interface RingDef {
  id: string;
  name: string;
  /** Active invites that unlock it. */
  need: number;
  blurb: string;
}

/** In the order they unlock. */
export const RINGS: readonly RingDef[] = [
  { id: 'neon', name: 'Neon Kivo', need: 5, blurb: 'A clean, futuristic neon ring that pulses.' },
  { id: 'orbital', name: 'Orbital Shards', need: 10, blurb: 'Floating shards orbit around your picture.' },
  { id: 'crown', name: 'Golden Crown', need: 25, blurb: 'A royal crown with twinkling gold sparkles.' },
  { id: 'fire', name: 'Fire Aura', need: 50, blurb: 'A ring of fire that flickers and moves.' },
  { id: 'vines', name: 'Nature Vines', need: 100, blurb: 'Living vines and leaves grow around you.' },
  { id: 'galaxy', name: 'Galaxy Ring', need: 200, blurb: 'A mini galaxy of planets circles your picture.' },
  { id: 'crystal', name: 'Crystal Crown', need: 500, blurb: 'A crown of crystals with shimmering light.' },
  {
    id: 'dragon',
    name: 'Mythic Dragon',
    need: 1000,
    blurb: 'A dragon made of pure energy wraps around you.',
  },
  { id: 'infinity', name: 'Infinity Loop', need: 5000, blurb: 'A never-ending loop with glowing trails.' },
  { id: 'eclipse', name: 'Eclipse', need: 10000, blurb: 'A rare eclipse ring with a blazing corona.' },
];

export const RING_BY_ID: ReadonlyMap<string, RingDef> = new Map(RINGS.map((ring) => [ring.id, ring]));

/** 1,234 reads 1.234K: no place is cut off. */
export function fmtInvites(count: number): string {
  return count >= 1000 ? `${count / 1000}K` : String(count);
}

export function inviteMessage(code: string): string {
  return `Join me on Tavelo! Download the app and enter my invite code ${code} when you sign up.`;
}
