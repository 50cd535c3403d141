/*
 * Builds three rings as plain data, where every layer carries finished SVG text in `el`. The
 * drawing runs once, while the module loads, so constants must stand above their first use:
 * LEAF_GREEN before `vines`, SPINE before `dragon`. The functions further down may come later
 * because function declarations are hoisted. Layers can share a gradient id, since each brings its
 * own definition and stillPicture puts the layer's index before the id when it joins them.
 */
import {
  at,
  dotAt,
  flame,
  Grad,
  leaf,
  placed,
  polar,
  type RingArt,
  round,
  spread,
  Track,
  upward,
  vinePath,
} from '../kit';

/**
 * The tongues grow in steps of three: 9, 12.4 and 15.8 units in the front row. The longest ends at
 * 38.6 + 15.8 = 54.4 from the middle, just within the 55 that MARGIN leaves, so longer flames
 * would be cut off. Both flame layers define "flame" with colours of their own.
 */
export const fire: RingArt = {
  layers: [
    {
      k: 0,
      flicker: [11, 0.5, 1],
      core: true,
      el:
        Track({ r: 38, w: 9, stroke: '#ff4d00', op: 0.22 }) +
        Track({ r: 38, w: 4.4, stroke: '#ffb000', op: 0.34 }),
    },
    {
      k: 0,
      core: true,
      el:
        Grad({
          id: 'track',
          stops: [
            [0, '#ff3b00'],
            [1, '#ffb300'],
          ],
        }) + Track({ r: 38, w: 2.6, stroke: 'url(#track)' }),
    },
    {
      k: 1,
      flicker: [7, 0.55, 1],
      el:
        upward('flame', [
          [0, '#e11d00'],
          [0.55, '#ff7a00'],
          [1, '#ffd24a'],
        ]) +
        spread(14, (angle, i) => flame(angle, 38.6, 9 + 3.4 * (i % 3), 2.4 + 0.5 * (i % 2), 'url(#flame)')),
    },
    {
      k: -1,
      flicker: [13, 0.35, 1],
      el:
        upward('flame', [
          [0, '#ff8a00'],
          [1, '#fff3a0'],
        ]) + spread(11, (angle, i) => flame(angle, 38.8, 6 + 2.4 * (i % 3), 1.7, 'url(#flame)'), 14),
    },
    {
      k: 1,
      pulse: [6, 0.1, 1, 0.2],
      el: at([12, 55, 98, 140, 188, 233, 281, 321], (angle, i) =>
        dotAt(angle, 46 + 1.5 * (i % 3), 0.7 + 0.4 * (i % 2), i % 2 ? '#ffd24a' : '#ff7a00'),
      ),
    },
  ],
};

/**
 * The id has to be "lf", because leaf() paints with that name. Each layer with leaves needs this
 * definition in its own text.
 */
const LEAF_GREEN = upward('lf', [
  [0, '#15803d'],
  [1, '#86efac'],
]);

/**
 * The two stems share ten waves between radius 36.5 and 39.9. The phase of 2.4 radians shifts the
 * thin one against the thick one, so that they cross.
 */
export const vines: RingArt = {
  layers: [
    { k: 0, pulse: [2, 0.4, 1, 0], core: true, el: Track({ r: 38.5, w: 8, stroke: '#84cc16', op: 0.15 }) },
    {
      k: 1,
      core: true,
      el:
        Grad({
          id: 'vine',
          stops: [
            [0, '#14532d'],
            [0.5, '#4ade80'],
            [1, '#bef264'],
          ],
        }) +
        LEAF_GREEN +
        `<path d="${vinePath(38.2, 1.7, 0)}" fill="none" stroke="url(#vine)" stroke-width="2.1"/>` +
        `<path d="${vinePath(38.2, 1.7, 2.4)}" fill="none" stroke="#a3e635" stroke-opacity="0.55" stroke-width="0.9"/>` +
        spread(12, (angle, i) => leaf(angle, 39.4, 0.95 + 0.18 * (i % 3), i % 2 ? 1 : -1), 6),
    },
    {
      k: -1,
      el: LEAF_GREEN + spread(9, (angle, i) => leaf(angle, 41.6, 0.6 + 0.15 * (i % 2), i % 2 ? -1 : 1), 22),
    },
    {
      k: 1,
      pulse: [7, 0.1, 1, 0],
      el: at([18, 66, 118, 163, 214, 259, 311], (angle, i) =>
        dotAt(angle, 45 + 1.6 * (i % 3), 0.9, '#fef08a'),
      ),
    },
  ],
};

/** From the tail to the head. */
const SPINE = Array.from({ length: 46 }, (_, joint) => {
  // 45 is one less than the number of joints, so t reaches exactly 1 at the head. The angles run
  // from 18 to 340 and leave a gap of 38 degrees between head and tail.
  const t = joint / 45;
  return { t, angle: 18 + 322 * t, distance: 38.4 + 1.5 * Math.sin(7 * Math.PI * t), color: scaleColor(t) };
});

export const dragon: RingArt = {
  layers: [
    {
      k: 0,
      pulse: [2, 0.45, 1, 0],
      core: true,
      el:
        Track({ r: 38.4, w: 8, stroke: '#a855f7', op: 0.2 }) +
        Track({ r: 38.4, w: 3.5, stroke: '#22d3ee', op: 0.15 }),
    },
    { k: 1, core: true, el: spikes() + body() + head() },
    {
      k: -2,
      pulse: [6, 0.1, 1, 0.1],
      el: at([10, 58, 112, 166, 219, 270, 322], (angle, i) =>
        dotAt(angle, 45.5 + 1.5 * (i % 3), 0.8, i % 2 ? '#f0abfc' : '#67e8f9'),
      ),
    },
  ],
};

function spikes(): string {
  // Joints 10, 13 and so on up to 43 give twelve spikes and leave the thin end of the tail bare.
  // They come before the body in the layer, so its circles cover their feet.
  return SPINE.filter((_, joint) => joint > 8 && joint % 3 === 1)
    .map(
      ({ angle, distance, color }) =>
        `<path d="M-1.1 0 0-3.6 1.1 0Z" transform="${placed(angle, distance)}" fill="${color}" fill-opacity="0.9"/>`,
    )
    .join('');
}

function body(): string {
  return SPINE.map(({ t, angle, distance, color }) => {
    const [x, y] = polar(angle, distance);
    // The radius grows from 0.5 at the tail through about 2.2 halfway to 3.6 at the neck. Joints
    // lie some 4.8 units apart, so the tail looks like loose beads while the circles overlap
    // towards the head.
    const radius = round(0.5 + 3.1 * t ** 0.85);
    return `<circle cx="${x}" cy="${y}" r="${radius}" fill="${color}" fill-opacity="${round(0.55 + 0.45 * t)}"/>`;
  }).join('');
}

/** Looks at the face in the ring's middle. */
function head(): string {
  const neck = SPINE[SPINE.length - 1];
  if (!neck) return '';
  // The head is drawn with its snout along positive x. A turn of the neck's angle plus 90 aims
  // that at the middle: at 340 degrees it becomes 430, the same as 70, which points down and
  // slightly right from the upper left.
  return (
    `<g transform="${placed(neck.angle, neck.distance, neck.angle + 90, 1.75)}">` +
    '<path d="M-3.2-2.6 1-3.2 6.4-1.2 7.4 0 6.4 1.2 1 3.2-3.2 2.6Z" fill="#67e8f9" stroke="#e0f2fe" stroke-width="0.3"/>' +
    '<path d="M-1.4-2.5-5.6-6.4.4-3.2ZM-1.4 2.5-5.6 6.4.4 3.2Z" fill="#e879f9"/>' +
    '<circle cx="1.6" cy="-1.2" r="0.75" fill="#fff"/><circle cx="1.6" cy="1.2" r="0.75" fill="#fff"/></g>'
  );
}

/** Violet at the tail, then pink, cyan at the head. */
function scaleColor(t: number): string {
  const stops = [
    [124, 58, 237],
    [232, 121, 249],
    [34, 211, 238],
  ];
  // Picks the pair of stops to mix. At t = 0.75 it is the second pair, mixed half and half into
  // rgb(133,166,244). At t = 1 the floor gives 2, and the cap keeps the last pair with a full
  // share of cyan.
  const first = Math.min(1, Math.floor(2 * t));
  const mixed = [0, 1, 2].map((channel) => {
    const from = stops[first]?.[channel] ?? 0;
    const to = stops[first + 1]?.[channel] ?? 0;
    return Math.round(from + (to - from) * (2 * t - first));
  });
  return `rgb(${mixed.join(',')})`;
}
