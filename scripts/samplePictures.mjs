// Draws the sample photos and videos into server/demo/pictures. Needed only after a change of the scenes below.
// It takes Chromium and ffmpeg.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { findBrowser } from './prepare.mjs';

const OUT = new URL('../server/demo/pictures/', import.meta.url).pathname;
const W = 1080;
const H = 1350;
const SECONDS = 5;
const FPS = 15;

/** The same numbers at each run. */
function dice(seed) {
  let state = seed;
  return (from = 0, to = 1) => {
    state = (state * 1664525 + 1013904223) % 4294967296;
    return from + (state / 4294967296) * (to - from);
  };
}
const range = (count, make) => Array.from({ length: count }, (_, index) => make(index)).join('');
const sky = (id, ...stops) =>
  `<linearGradient id="${id}" x1="0" y1="0" x2="0" y2="1">${stops
    .map(([at, color]) => `<stop offset="${at}" stop-color="${color}"/>`)
    .join('')}</linearGradient><rect width="${W}" height="${H}" fill="url(#${id})"/>`;

/** A range of hills whose ridge goes through a few waves. */
function hills(y, height, color, seed, shift = 0) {
  const roll = dice(seed);
  const waves = [1, 2.3, 4.7].map((f) => ({ f: f * roll(0.8, 1.2), a: height / f, p: roll(0, 6.28) }));
  const ridge = range(55, (i) => {
    const x = i * 20;
    const up = waves.reduce((sum, w) => sum + Math.sin(((x + shift) / W) * 6.28 * w.f + w.p) * w.a, 0);
    return `L${x} ${(y - up).toFixed(1)}`;
  });
  return `<path d="M0 ${H}${ridge}L${W} ${H}Z" fill="${color}"/>`;
}

const scenes = {
  sunset: () =>
    sky('s', [0, '#2b1b4d'], [0.35, '#b4426a'], [0.55, '#ff8a4c'], [0.66, '#ffd27a']) +
    '<circle cx="690" cy="800" r="115" fill="#fff1c2"/><circle cx="690" cy="800" r="230" fill="#ffdf9a" opacity=".25"/>' +
    hills(900, 70, '#8f3b5c', 3) +
    hills(990, 80, '#5a2a50', 8) +
    hills(1110, 90, '#31183c', 5) +
    hills(1250, 60, '#160c22', 9),
  desert: () => {
    const roll = dice(11);
    return (
      sky('s', [0, '#05070f'], [0.5, '#101a3a'], [0.75, '#35406b'], [1, '#c98a5a']) +
      range(420, () => {
        const r = roll(0.6, 2.6);
        return `<circle cx="${roll(0, W)}" cy="${roll(0, 950)}" r="${r}" fill="#fff" opacity="${roll(0.3, 1)}"/>`;
      }) +
      '<path d="M-50 250 L1130 760" stroke="#aab4ff" stroke-width="190" opacity=".07"/>' +
      hills(1060, 60, '#3b2a3a', 2) +
      hills(1180, 90, '#231a28', 6) +
      '<g fill="#0b0a10"><rect x="0" y="1010" width="640" height="92" rx="10"/>' +
      range(7, (i) => `<rect x="${30 + i * 86}" y="1030" width="54" height="34" rx="5" fill="#ffcf7d"/>`) +
      '</g>'
    );
  },
  mango: () => {
    const fruit = (x, y, turn, size, warm) =>
      `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${size})"><path d="M0-150C95-160 150-70 135 20C120 120 45 175-30 165C-120 150-165 60-140-35C-120-115-70-145 0-150Z" fill="url(#m${warm})"/><path d="M-70-95C-20-130 40-125 80-80" stroke="#fff" stroke-width="16" stroke-linecap="round" opacity=".35" fill="none"/><path d="M5-150l10-42" stroke="#5b3b1d" stroke-width="12" stroke-linecap="round"/></g>`;
    return (
      '<radialGradient id="m1"><stop offset="0" stop-color="#ffc940"/><stop offset=".7" stop-color="#ff9a2e"/><stop offset="1" stop-color="#e4572e"/></radialGradient><radialGradient id="m2"><stop offset="0" stop-color="#ffe071"/><stop offset=".75" stop-color="#f6b133"/><stop offset="1" stop-color="#8fb339"/></radialGradient>' +
      sky('s', [0, '#1f5c57'], [1, '#0f3836']) +
      '<ellipse cx="540" cy="880" rx="470" ry="300" fill="#0a2826" opacity=".5"/><ellipse cx="540" cy="830" rx="450" ry="285" fill="#f4efe4"/><ellipse cx="540" cy="815" rx="370" ry="225" fill="#e3dac8"/>' +
      fruit(400, 800, -18, 1.15, 1) +
      fruit(690, 790, 24, 1.1, 2) +
      fruit(545, 620, 4, 1.05, 1)
    );
  },
  record: () =>
    sky('s', [0, '#f2a65a'], [1, '#d9534f']) +
    '<g transform="translate(540 690)"><circle r="430" fill="#15131a"/>' +
    range(
      26,
      (i) =>
        `<circle r="${170 + i * 10}" fill="none" stroke="#fff" stroke-opacity="${i % 4 ? 0.05 : 0.13}" stroke-width="2"/>`,
    ) +
    '<path d="M0 0L300-310A430 430 0 0 1 400-160Z" fill="#fff" opacity=".08"/><path d="M0 0L-300 310A430 430 0 0 1-400 160Z" fill="#fff" opacity=".06"/><circle r="150" fill="#ffd27a"/><circle r="112" fill="none" stroke="#c8443f" stroke-width="6"/><circle r="14" fill="#15131a"/></g><path d="M985 210L905 640L760 820" fill="none" stroke="#f8f1e7" stroke-width="26" stroke-linecap="round" stroke-linejoin="round"/><circle cx="985" cy="210" r="62" fill="#f8f1e7"/>',
  blues: () => {
    const roll = dice(21);
    return (
      sky('s', [0, '#f6f1e8'], [1, '#e9e1d3']) +
      range(40, (i) => {
        const x = 130 + (i % 5) * 205;
        const y = 150 + Math.floor(i / 5) * 150;
        const hue = 190 + roll(0, 55);
        return `<g transform="rotate(${roll(-4, 4)} ${x} ${y})"><rect x="${x - 78}" y="${y - 52}" width="156" height="104" rx="${roll(10, 44)}" fill="hsl(${hue} ${roll(35, 85)}% ${roll(22, 72)}%)"/><path d="M${x - 60} ${y + roll(-30, 30)}q60 ${roll(-26, 26)} 120 0" stroke="#fff" stroke-opacity=".25" stroke-width="${roll(6, 20)}" fill="none" stroke-linecap="round"/></g>`;
      })
    );
  },
  cricket: () =>
    sky('s', [0, '#6fc3e8'], [0.45, '#d6eef2']) +
    range(9, (i) => `<ellipse cx="${i * 140}" cy="560" rx="120" ry="${70 + (i % 3) * 26}" fill="#2f6f4a"/>`) +
    `<path d="M0 590H${W}V${H}H0Z" fill="#63a84f"/><path d="M0 700H${W}V830H0ZM0 990H${W}V1180H0Z" fill="#58994a"/><path d="M430 600H650L800 ${H}H280Z" fill="#d8c08a"/><g fill="#f5e6c5"><rect x="470" y="760" width="14" height="220" rx="6"/><rect x="533" y="760" width="14" height="220" rx="6"/><rect x="596" y="760" width="14" height="220" rx="6"/><rect x="466" y="748" width="84" height="12" rx="6"/><rect x="532" y="748" width="84" height="12" rx="6"/></g><circle cx="740" cy="540" r="34" fill="#c0272d"/><path d="M716 516q26 22 24 58" stroke="#fff" stroke-width="5" fill="none" stroke-dasharray="7 7"/>`,
};

const films = {
  /** The sea comes in. `t` runs once from 0 to 1. */
  sea: (t) =>
    sky('s', [0, '#173a63'], [0.42, '#f08a6b'], [0.5, '#ffd9a0']) +
    '<circle cx="330" cy="610" r="80" fill="#fff0cf"/>' +
    range(7, (i) =>
      hills(
        740 + i * 95,
        14 + i * 5,
        `hsl(${205 - i * 3} ${45 + i * 4}% ${46 - i * 5}%)`,
        3 + i,
        W * t * (i % 2 ? 1 : -1),
      ),
    ),
  city: (t) => {
    const roll = dice(5);
    const house = (i) => {
      const x = i * 98;
      const tall = roll(330, 820);
      const lit = range(Math.floor(tall / 62) * 3, (w) => {
        const on = Math.sin(roll(0, 60) + t * 6.28 * Math.ceil(roll(0, 2))) > 0.1;
        const at = `x="${x + 12 + (w % 3) * 27}" y="${H - tall + 24 + Math.floor(w / 3) * 62}"`;
        return `<rect ${at} width="17" height="30" rx="2" fill="${on ? '#ffd98a' : '#1c2440'}"/>`;
      });
      return `<rect x="${x}" y="${H - tall}" width="94" height="${tall}" fill="hsl(228 34% ${11 + (i % 3) * 3}%)"/>${lit}`;
    };
    return `${sky('s', [0, '#0b1030'], [0.6, '#5b2a6e'], [1, '#f0735a'])}<circle cx="790" cy="${260 + 30 * Math.sin(t * 6.28)}" r="74" fill="#fdf3d8"/>${range(11, house)}`;
  },
  train: (t) =>
    sky('s', [0, '#9fd6e8'], [0.6, '#fdf0cf']) +
    hills(720, 90, '#b9cfa0', 4, W * t) +
    hills(860, 80, '#7fae72', 7, 2 * W * t) +
    hills(1010, 60, '#4c8457', 2, 3 * W * t) +
    range(
      5,
      (i) =>
        `<rect x="${((i * 260 - t * 1300) % 1300) + ((i * 260 - t * 1300) % 1300 < -60 ? 1300 : 0)}" y="480" width="14" height="640" fill="#4a3b30"/>`,
    ) +
    `<path d="M0 0H${W}V${H}H0ZM90 120Q90 90 120 90H960Q990 90 990 120V1090Q990 1120 960 1120H120Q90 1120 90 1090Z" fill="#7a3b2e" fill-rule="evenodd"/><rect x="60" y="1120" width="960" height="46" rx="12" fill="#5d2b22"/>`,
};

const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage({ viewport: { width: W, height: H } });
const grain = `<filter id="g"><feTurbulence baseFrequency=".8" numOctaves="2"/><feColorMatrix values="0 0 0 0 1 0 0 0 0 1 0 0 0 0 1 .1 0 0 0 0"/></filter><rect width="${W}" height="${H}" filter="url(#g)"/>`;
async function shoot(drawing, path, quality) {
  await page.setContent(
    `<body style="margin:0"><svg xmlns="http://www.w3.org/2000/svg" width="${W}" height="${H}">${drawing}</svg>`,
  );
  await page.screenshot({ path, type: 'jpeg', quality });
}
for (const [name, draw] of Object.entries(scenes)) await shoot(draw() + grain, join(OUT, `${name}.jpg`), 72);

for (const [name, draw] of Object.entries(films)) {
  const frames = mkdtempSync(join(tmpdir(), 'kivo-film-'));
  for (let frame = 0; frame < SECONDS * FPS; frame += 1) {
    await shoot(draw(frame / (SECONDS * FPS)), join(frames, `${String(frame).padStart(3, '0')}.jpg`), 90);
  }
  const hum = `sine=f=${{ sea: 110, city: 147, train: 98 }[name]}:d=${SECONDS},volume=0.15,tremolo=f=0.8:d=0.7`;
  execFileSync('ffmpeg', [
    ...['-y', '-loglevel', 'error', '-framerate', String(FPS), '-i', join(frames, '%03d.jpg')],
    ...['-f', 'lavfi', '-i', hum, '-vf', 'scale=720:-2', '-c:v', 'libx264', '-crf', '30', '-preset', 'slow'],
    ...['-pix_fmt', 'yuv420p', '-c:a', 'aac', '-b:a', '32k', '-shortest', '-movflags', '+faststart'],
    join(OUT, `${name}.mp4`),
  ]);
  rmSync(frames, { recursive: true });
}
await browser.close();
