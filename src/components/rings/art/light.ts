import { mulberry32 } from '#/lib/seeded';
import {
  at,
  Dot,
  dotAt,
  Grad,
  placed,
  planet,
  polar,
  Radial,
  type RingArt,
  round,
  Spark,
  spread,
  Track,
} from '../kit';

export const neon: RingArt = {
  layers: [
    {
      k: 0,
      pulse: [3, 0.45, 1, 0],
      core: true,
      el:
        Track({ r: 38.4, w: 8, stroke: '#7c5cff', op: 0.22 }) +
        Track({ r: 38.4, w: 4.6, stroke: '#38bdf8', op: 0.3 }),
    },
    {
      k: 1,
      core: true,
      el:
        Grad({
          id: 'tube',
          stops: [
            [0, '#22d3ee'],
            [0.5, '#6366f1'],
            [1, '#e879f9'],
          ],
        }) + Track({ r: 38.4, w: 2.6, stroke: 'url(#tube)' }),
    },
    {
      k: -1,
      el:
        Track({ r: 42.6, w: 0.9, stroke: '#a78bfa', op: 0.85, dash: '9 5 2 5' }) +
        dotAt(0, 42.6, 1.1) +
        dotAt(180, 42.6, 1.1) +
        dotAt(90, 42.6, 0.9, '#67e8f9') +
        dotAt(270, 42.6, 0.9, '#f0abfc'),
    },
  ],
};

const ORBIT = 'cx="50" cy="50" rx="47" ry="15" fill="none"';

export const orbital: RingArt = {
  layers: [
    {
      k: 1,
      core: true,
      el:
        Grad({
          id: 'track',
          stops: [
            [0, '#38bdf8'],
            [1, '#8b5cf6'],
          ],
        }) +
        Grad({
          id: 'shard',
          stops: [
            [0, '#e0f7ff'],
            [0.5, '#38bdf8'],
            [1, '#3730a3'],
          ],
        }) +
        Track({ r: 38, w: 5.5, stroke: '#6d7dff', op: 0.18 }) +
        Track({ r: 38, w: 1.8, stroke: 'url(#track)' }) +
        at(
          [0, 52, 101, 150, 205, 255, 305],
          (angle, i) =>
            '<path d="M0-5 2.4-.6.8 4.6-2 1.4Z" ' +
            `transform="${placed(angle, 44.2 + 1.8 * (i % 3), angle + 37 * i, 0.62 + 0.16 * (i % 3))}" ` +
            'fill="url(#shard)" stroke="#e0f7ff" stroke-width="0.35" stroke-opacity="0.8"/>',
        ),
    },
    {
      k: 2,
      el:
        Grad({
          id: 'orbit',
          stops: [
            [0, '#f472b6'],
            [0.5, '#a78bfa'],
            [1, '#38bdf8'],
          ],
        }) +
        '<g transform="rotate(-24 50 50)">' +
        `<ellipse ${ORBIT} stroke="#a78bfa" stroke-opacity="0.22" stroke-width="4.5"/>` +
        `<ellipse ${ORBIT} stroke="url(#orbit)" stroke-width="1.6"/>${Dot({ x: 97, y: 50, r: 2 })}</g>`,
    },
    {
      k: -1,
      pulse: [5, 0.25, 1, 0.3],
      el: [
        [20, 42.5],
        [64, 47],
        [112, 41.5],
        [170, 46],
        [214, 43],
        [262, 47.5],
        [318, 42],
      ]
        .map(([angle = 0, distance = 0], i) =>
          dotAt(angle, distance, 0.8 + 0.4 * (i % 2), i % 2 ? '#e0f2fe' : '#c4b5fd'),
        )
        .join(''),
    },
  ],
};

export const galaxy: RingArt = {
  layers: [
    {
      k: 0,
      pulse: [3, 0.5, 1, 0],
      core: true,
      el:
        Track({ r: 38.2, w: 8, stroke: '#7c3aed', op: 0.22 }) +
        Track({ r: 38.2, w: 4, stroke: '#ec4899', op: 0.2 }),
    },
    {
      k: 1,
      core: true,
      el:
        Grad({
          id: 'track',
          stops: [
            [0, '#6366f1'],
            [0.5, '#a855f7'],
            [1, '#ec4899'],
          ],
        }) +
        Radial({
          id: 'planet',
          stops: [
            [0, '#c7d2fe'],
            [1, '#4338ca'],
          ],
        }) +
        Track({ r: 38.2, w: 1.7, stroke: 'url(#track)' }) +
        Track({ r: 44.2, w: 0.6, stroke: '#a5b4fc', op: 0.55, dash: '2 3' }) +
        planet(0, 44.2, 3.3, 'planet') +
        Dot({ x: 54.6, y: 3.2, r: 1.2, fill: '#e0e7ff' }),
    },
    {
      k: -1,
      el:
        Radial({
          id: 'planet',
          stops: [
            [0, '#fbcfe8'],
            [1, '#be185d'],
          ],
        }) +
        Track({ r: 41.2, w: 0.5, stroke: '#f9a8d4', op: 0.4, dash: '1 4' }) +
        planet(125, 41.2, 2.6, 'planet') +
        planet(285, 41.2, 1.7, 'planet'),
    },
    {
      k: 2,
      el:
        Radial({
          id: 'planet',
          stops: [
            [0, '#cffafe'],
            [1, '#0e7490'],
          ],
        }) + planet(200, 46.6, 1.9, 'planet'),
    },
    {
      k: 1,
      pulse: [8, 0.15, 1, 0],
      el: spread(14, (_, i) => {
        const next = mulberry32(i + 5);
        const distance = 40.5 + 8 * next();
        const angle = 360 * next();
        return dotAt(angle, distance, 0.5 + 0.5 * next());
      }),
    },
  ],
};

export const eclipse: RingArt = {
  layers: [
    {
      k: 0,
      pulse: [2, 0.4, 1, 0],
      core: true,
      el:
        Track({ r: 38, w: 11, stroke: '#f59e0b', op: 0.13 }) +
        Track({ r: 38, w: 5, stroke: '#fbbf24', op: 0.22 }),
    },
    { k: 0, core: true, el: Track({ r: 37.6, w: 0.9, stroke: '#fbbf24', op: 0.85 }) },
    {
      k: 1,
      core: true,
      el:
        Grad({
          id: 'corona',
          x2: 1,
          y2: 0,
          stops: [
            [0, '#fffbe8'],
            [0.5, '#fbbf24', 0.9],
            [1, '#f59e0b', 0],
          ],
        }) +
        Track({ r: 37.6, w: 3.6, stroke: 'url(#corona)', dash: '132 104.3', cap: 'round' }) +
        Spark({ x: 87.6, y: 50, s: 1.5 }),
    },
    {
      k: -1,
      pulse: [5, 0.2, 1, 0.3],
      el:
        '<path d="' +
        spread(22, (angle, i) => {
          const length = 6 * mulberry32(i + 40)();
          return `M${polar(angle, 40.5).join(' ')}L${polar(angle, round(41.5 + length)).join(' ')}`;
        }) +
        '" stroke="#fbbf24" stroke-opacity="0.6" stroke-width="0.6" stroke-linecap="round"/>',
    },
  ],
};
