import { hashStr, mulberry32 } from '#/art/seeded';

/** Throws dice that fall alike for the same seed. */
export type Chance = ReturnType<typeof createChance>;

export function createChance(seed: string) {
  const next = mulberry32(hashStr(seed));
  const chance = {
    next,
    /** Dice of its own for one part: what it throws changes nothing for the others. */
    for: (part: string) => createChance(`${seed} ${part}`),
    happens: (share: number) => next() < share,
    between: (from: number, to: number) => from + Math.floor(next() * (to - from + 1)),
    pick: <T>(list: readonly T[]) => list[Math.floor(next() * list.length)] as T,
    bytes: (count: number) => Uint8Array.from({ length: count }, () => next() * 256),
  };
  return chance;
}
