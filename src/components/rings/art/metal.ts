/*
 * Builds three more rings from the same kit, again as layers of SVG text made once at load.
 * Highlights come from a single dash on a circle, whose lengths are tied to the radius, and the
 * crystal's shards get their size from their angle. LOOP must be ready before `infinity`, whose
 * layers call loop() while the module is still loading.
 */
import {
  at,
  Dot,
  Grad,
  lemn,
  placed,
  round,
  type RingArt,
  sparkAt,
  spread,
  Track,
  upward,
  dotAt,
} from '../kit';

/**
 * The dash pattern adds up to 238.8, just over the circumference of 2π × 38 ≈ 238.76, so exactly
 * one highlight shows. A new radius needs a new gap. Both definitions of "gold" stay apart by
 * layer; the one for the crown itself sets x2 to 0 and so runs straight down.
 */
export const crown: RingArt = {
  layers: [
    {
      k: 0,
      pulse: [2, 0.5, 1, 0],
      core: true,
      el:
        Track({ r: 38, w: 8, stroke: '#f59e0b', op: 0.2 }) +
        Track({ r: 38, w: 4.5, stroke: '#fcd34d', op: 0.28 }),
    },
    {
      k: 1,
      core: true,
      el:
        Grad({
          id: 'gold',
          stops: [
            [0, '#fff3b0'],
            [0.45, '#f59e0b'],
            [1, '#b45309'],
          ],
        }) +
        Track({ r: 38, w: 2.8, stroke: 'url(#gold)' }) +
        Track({ r: 38, w: 2.8, stroke: '#fffbe6', op: 0.95, dash: '11 227.8', cap: 'round' }),
    },
    {
      k: -1,
      pulse: [4, 0.15, 1, 0.1],
      el: at([20, 62, 105, 150, 205, 250, 295, 335], (angle, i) =>
        sparkAt(angle, 44.5 + 1.6 * (i % 2), 0.55 + 0.18 * (i % 3), '#fff1b8'),
      ),
    },
    {
      k: 0,
      el:
        Grad({
          id: 'gold',
          x2: 0,
          stops: [
            [0, '#fff3b0'],
            [0.5, '#fbbf24'],
            [1, '#b45309'],
          ],
        }) +
        '<path d="M37.5 13 35.5 3.6 43.2 8.2 50 1.2 56.8 8.2 64.5 3.6 62.5 13Z" fill="url(#gold)" ' +
        'stroke="#fff3b0" stroke-width="0.35" stroke-linejoin="round"/>' +
        Dot({ x: 35.5, y: 3.6, r: 1.25 }) +
        Dot({ x: 64.5, y: 3.6, r: 1.25 }) +
        Dot({ x: 50, y: 1.2, r: 1.5, fill: '#ff6b6b' }),
    },
  ],
};

/**
 * The highlight follows the same rule as the crown's: 12 + 224.4 = 236.4, just over 2π × 37.6 ≈
 * 236.25. It has a layer to itself, so it can turn while the shards stay in place.
 */
export const crystal: RingArt = {
  layers: [
    { k: 0, pulse: [3, 0.5, 1, 0], core: true, el: Track({ r: 37.6, w: 7, stroke: '#38bdf8', op: 0.22 }) },
    {
      k: 0,
      core: true,
      el:
        Grad({
          id: 'track',
          stops: [
            [0, '#a5f3fc'],
            [1, '#2563eb'],
          ],
        }) +
        upward('ice', [
          [0, '#1d4ed8'],
          [0.5, '#38bdf8'],
          [1, '#f0fdff'],
        ]) +
        Track({ r: 37.6, w: 2.3, stroke: 'url(#track)' }) +
        spread(17, shard),
    },
    {
      k: 1,
      el: Track({ r: 37.6, w: 2.4, stroke: '#fff', op: 0.95, dash: '12 224.4', cap: 'round' }),
    },
    {
      k: 0,
      pulse: [4, 0.1, 1, 0.15],
      el: at([30, 75, 140, 215, 290, 330], (angle, i) =>
        sparkAt(angle, 47.2 + (i % 2), 0.5 + 0.15 * (i % 3), '#e0f7ff'),
      ),
    },
  ],
};

/** Tallest at the top of the ring. */
function shard(angle: number, index: number): string {
  // Runs from 2 at the top to 0 at the bottom. Index 0 gets a height of 15; index 1, at about 21
  // degrees, gets the extra 1.6 and comes to 16.3, the tallest. That ends at 53.7 from the middle,
  // still inside the margin.
  const rise = Math.cos((angle * Math.PI) / 180) + 1;
  const w = 2.5 + 0.5 * rise;
  const h = 6.2 + 4.4 * rise + 1.6 * (index % 2);
  // Five corners as x and y in turn, with the foot at y = 0 and the tip at -h; the uneven
  // shoulders make it look cut. map also passes an index, which round ignores because it takes one
  // parameter.
  const points = [-w, 0, -0.35 * w, -0.7 * h, 0, -h, 0.45 * w, -0.62 * h, w, 0].map(round);
  return (
    `<polygon points="${points.join(' ')}" transform="${placed(angle, 37.4)}" fill="url(#ice)" ` +
    'stroke="#e0f7ff" stroke-width="0.35" stroke-opacity="0.85" stroke-linejoin="round"/>'
  );
}

/**
 * Reaches from x = 1 to x = 99, which is where the end dots of `infinity` sit. Change the 49 and
 * those dots have to move too.
 */
const LOOP = lemn(49);

/**
 * The second layer turns the same outline by 90 degrees into an upright eight. Its gradient turns
 * along, because it is measured in the shape's own box before the rotation.
 */
export const infinity: RingArt = {
  layers: [
    { k: 0, pulse: [2, 0.4, 1, 0], core: true, el: Track({ r: 37, w: 5, stroke: '#6366f1', op: 0.2 }) },
    {
      k: 1,
      core: true,
      el:
        Grad({
          id: 'loop',
          y2: 0,
          stops: [
            [0, '#22d3ee'],
            [0.5, '#a78bfa'],
            [1, '#f472b6'],
          ],
        }) +
        loop('#818cf8', 0.25, 5.5) +
        loop('url(#loop)', 1, 2.4) +
        Dot({ x: 99, y: 50, r: 2 }) +
        Dot({ x: 1, y: 50, r: 2, fill: '#67e8f9' }) +
        Dot({ x: 73, y: 59.6, r: 1.1, fill: '#f0abfc' }) +
        Dot({ x: 27, y: 40.4, r: 1.1, fill: '#a5f3fc' }),
    },
    {
      k: -1,
      el:
        Grad({
          id: 'loop',
          x1: 1,
          x2: 0,
          y2: 0,
          stops: [
            [0, '#f472b6'],
            [0.5, '#60a5fa'],
            [1, '#22d3ee'],
          ],
        }) +
        '<g transform="rotate(90 50 50)">' +
        loop('#f472b6', 0.2, 4.5) +
        loop('url(#loop)', 1, 1.9) +
        Dot({ x: 99, y: 50, r: 1.7, fill: '#f9a8d4' }) +
        Dot({ x: 1, y: 50, r: 1.7, fill: '#a5f3fc' }) +
        '</g>',
    },
    {
      k: 2,
      pulse: [5, 0.15, 1, 0],
      el: spread(6, (angle) => dotAt(angle, 44.6, 0.9, '#e0e7ff')),
    },
  ],
};

/**
 * Called twice per eight, first wide and faint, then narrow and opaque, so the second stroke lies
 * on the glow of the first.
 */
function loop(stroke: string, opacity: number, width: number): string {
  return (
    `<path d="${LOOP}" fill="none" stroke="${stroke}" stroke-opacity="${opacity}" stroke-width="${width}" ` +
    'stroke-linejoin="round"/>'
  );
}
