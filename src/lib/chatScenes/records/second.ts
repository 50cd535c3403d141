/*
 * Holds a set of chat scenes as plain data. A record joins a paper colour and a dark flag with the
 * function that paints its background and a list of moving layers. A layer gives a count `n` with
 * ranges to spread its pieces over, a list `at` with fixed places, or both. Its `motion` picks the
 * branch in `moved` that reads the other settings, so a setting works only with motions that know
 * it, and one that is left out takes that branch's default.
 */
import * as painted from '../backgrounds';
import type { ChatSceneRecord } from '../types';

/**
 * Check `from` and `dist` together: the campfire's sparks rise from 0.84 by 0.5, so they end at
 * 0.34, and a `fadeOut` of 0.5 dims them from halfway. Wide clouds have a larger `over`, since
 * they need more room to leave the stage before they jump back; 0.7 takes x from -0.7 to 1.7. A
 * `sway` with `amp` 0 and `breathe` changes only the light. Both storm flashes need `fine` for
 * their short peaks, and their loops of 7300 and 11300 ms fall into step again only after 824900
 * ms, so the lightning seems irregular.
 */
export const second: ChatSceneRecord[] = [
  {
    id: 'orvane_sky',
    name: 'Summer Sky',
    dark: false,
    paper: '#3b8cf0',
    bgFn: painted.orvaneSky,
    // prettier-ignore
    layers: [
      { sprite: 'rays', colors: ['#ffffff'], at: [[0.18, 0.16, 1000]], motion: 'spin', dur: 150000, dir: 1, alpha: 0.1 },
      { sprite: 'cumulus', colors: ['#ffffff'], accents: ['#bcd8f7'], n: 4, size: [230, 340], y: [0.1, 0.6], motion: 'drift', dur: 90000, dir: 1, over: 0.5, bob: 0.006, alpha: 0.92 },
      { sprite: 'cumulus', colors: ['#fff6ef'], accents: ['#f2cbc4'], n: 4, size: [110, 170], y: [0.15, 0.55], motion: 'drift', dur: 140000, dir: 1, over: 0.3, bob: 0.004, alpha: 0.8 },
      { sprite: 'bird', colors: ['#2a3a6a'], n: 4, size: [18, 26], y: [0.28, 0.5], motion: 'drift', dur: 30000, dir: 1, flap: 16, bob: 0.02 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff3c0'], n: 8, size: [10, 18], x: [0.05, 0.6], y: [0.04, 0.4], motion: 'twinkle', dur: 2800, even: false },
    ],
  },
  {
    id: 'comet_night',
    name: 'Comet Night',
    dark: true,
    paper: '#1a1050',
    bgFn: painted.cometNight,
    // prettier-ignore
    layers: [
      { sprite: 'comet', colors: ['#bfe8ff'], n: 1, size: [330], x: [0.1, 0.1], motion: 'fall', dur: 22000, from: -0.25, dist: 1.2, slant: 0.85, sway: 0, tilt: 0, angle: 72, fadeIn: 0.04, fadeOut: 0.3 },
      { sprite: 'shoot', colors: ['#ffffff', '#ffd6ec'], n: 5, size: [80, 120], x: [0.05, 0.6], y: [0.05, 0.4], motion: 'shoot', dur: 8000, dx: 0.5, dy: 0.2 },
      { sprite: 'star', colors: ['#ffffff', '#ffe9b8', '#cfe0ff'], n: 12, size: [10, 18], y: [0.03, 0.6], motion: 'twinkle', dur: 3000, even: false },
      { sprite: 'bokeh', colors: ['#ffd98a', '#ff9ec4', '#9fd8ff'], n: 7, size: [14, 30], y: [0.88, 0.97], motion: 'wander', dur: 11000, ax: 0.03, ay: 0.01, blink: 1, even: false, alpha: 0.6 },
    ],
  },
  {
    id: 'torii_moon',
    name: 'Torii Moonrise',
    dark: true,
    paper: '#2a1347',
    bgFn: painted.toriiMoon,
    // prettier-ignore
    layers: [
      { sprite: 'sakura', colors: ['#ffc2d4', '#ffb0c8', '#ffdbe6'], n: 16, size: [14, 26], motion: 'fall', dur: 14000, from: -0.12, sway: 0.08, slant: 0.1, spin: 1, rot: 90 },
      { sprite: 'softcloud', colors: ['#ffb7a0', '#e89ab0'], n: 3, size: [300, 420], y: [0.52, 0.72], motion: 'drift', dur: 90000, dir: 1, over: 0.6, bob: 0.004, alpha: 0.5 },
      { sprite: 'glow', colors: ['#ffd9a0', '#ffe9c4'], n: 10, size: [10, 20], x: [0.3, 0.7], y: [0.8, 0.97], motion: 'twinkle', dur: 2600, even: false },
      { sprite: 'chochin', colors: ['#ff7a4d'], at: [[0.12, 0.62, 44], [0.88, 0.6, 44]], motion: 'sway', dur: 5000, amp: 5 },
    ],
  },
  {
    id: 'neon_rain',
    name: 'Neon Rain',
    dark: true,
    paper: '#0c0f26',
    bgFn: painted.neonRain,
    // prettier-ignore
    layers: [
      { sprite: 'neonSign', colors: ['#ff4f9a', '#38d9ff', '#ffd43b', '#9d7bff'], at: [[0.18, 0.46, 70], [0.78, 0.38, 80], [0.46, 0.3, 56], [0.86, 0.6, 64]], motion: 'twinkle', dur: 3200, lo: 0.55, even: false },
      { sprite: 'steam', colors: ['#b9b4e8'], n: 3, size: [60, 80], x: [0.42, 0.55], motion: 'rise', dur: 6000, from: 0.84, dist: 0.22, sway: 0.02, fadeIn: 0.3, fadeOut: 0.5, alpha: 0.35 },
      { sprite: 'bokeh', colors: ['#ff4f9a', '#38d9ff', '#ffd98a'], n: 7, size: [20, 44], y: [0.15, 0.7], motion: 'wander', dur: 12000, ax: 0.04, ay: 0.02, blink: 1, even: false, alpha: 0.45 },
      { sprite: 'rain', colors: ['#a9c7ff', '#d6e4ff'], n: 20, size: [30, 52], motion: 'fall', dur: 950, from: -0.08, dist: 1.2, slant: -0.04, sway: 0, tilt: 0, angle: 4, fadeIn: 0.02, fadeOut: 0.05, alpha: 0.5, even: false },
      { sprite: 'sparkle', colors: ['#9fe8ff', '#ff9ec4'], n: 8, size: [8, 14], y: [0.84, 0.98], motion: 'twinkle', dur: 1800, even: false },
    ],
  },
  {
    id: 'matsuri',
    name: 'Summer Festival',
    dark: true,
    paper: '#0b1033',
    bgFn: painted.matsuri,
    // prettier-ignore
    layers: [
      { sprite: 'burst', at: [[0.28, 0.22, 250, '#ff6b9a'], [0.74, 0.3, 280, '#ffd43b'], [0.52, 0.14, 220, '#74c0fc'], [0.2, 0.42, 190, '#b2f2bb'], [0.82, 0.12, 200, '#ff9e5e']], motion: 'ring', dur: 5200, grow: 0.8 },
      { sprite: 'sparkle', colors: ['#ffffff', '#ffe9b8'], n: 10, size: [8, 14], y: [0.05, 0.5], motion: 'twinkle', dur: 2200, even: false },
      { sprite: 'chochin', colors: ['#ff6a4d', '#ff8f5a', '#ffb35a'], at: [[0.08, 0.05, 46], [0.28, 0.077, 46], [0.5, 0.09, 50], [0.72, 0.077, 46], [0.92, 0.05, 46], [0.1, 0.13, 42], [0.32, 0.16, 42], [0.52, 0.17, 46], [0.74, 0.16, 42], [0.9, 0.13, 42]], motion: 'sway', dur: 4600, amp: 5 },
      { sprite: 'softcloud', colors: ['#8f9ad8'], n: 3, size: [260, 360], y: [0.15, 0.45], motion: 'drift', dur: 100000, dir: 1, over: 0.5, bob: 0.004, alpha: 0.3 },
    ],
  },
  {
    id: 'toon_hills',
    name: 'Happy Hills',
    dark: false,
    paper: '#8fdcff',
    bgFn: painted.toonHills,
    // prettier-ignore
    layers: [
      { sprite: 'rays', colors: ['#fff3a3'], at: [[0.8, 0.13, 300]], motion: 'spin', dur: 40000, dir: 1, alpha: 0.7 },
      { sprite: 'sunface', at: [[0.8, 0.13, 118]], motion: 'bob', dur: 3200, amp: 0.006, tilt: 5 },
      { sprite: 'toonCloud', colors: ['#ffffff'], accents: ['#8fcdf0'], n: 4, size: [100, 170], y: [0.08, 0.4], motion: 'drift', dur: 60000, dir: 1, over: 0.3, bob: 0.006 },
      { sprite: 'flower', colors: ['#ff8fab', '#ffffff', '#ffa94d', '#b197fc'], n: 8, size: [26, 38], y: [0.7, 0.95], motion: 'sway', dur: 3000, amp: 7 },
      { sprite: 'bee', n: 3, size: [22, 28], x: [0.15, 0.8], y: [0.55, 0.8], motion: 'wander', dur: 9000, ax: 0.12, ay: 0.05, blink: 0, tilt: 10 },
      { sprite: 'butterfly', colors: ['#ff8fab', '#74c0fc'], accents: ['#ffd43b', '#b197fc'], n: 2, size: [26, 34], x: [0.2, 0.7], y: [0.5, 0.75], motion: 'wander', dur: 12000, ax: 0.14, ay: 0.07, blink: 0, flap: 14, tilt: 12 },
    ],
  },
  {
    id: 'pirate_seas',
    name: 'Pirate Seas',
    dark: false,
    paper: '#7ad8ff',
    bgFn: painted.pirateSeas,
    // prettier-ignore
    layers: [
      { sprite: 'toonCloud', colors: ['#ffffff'], accents: ['#9bd4f2'], n: 3, size: [100, 150], y: [0.08, 0.3], motion: 'drift', dur: 70000, dir: 1, over: 0.3, bob: 0.005 },
      { sprite: 'wave', colors: ['#ffffff', '#bfeaff'], n: 12, size: [90, 170], y: [0.62, 0.97], motion: 'drift', dur: 26000, dir: 1, over: 0.3, bob: 0.004, waves: 5, alpha: 0.6 },
      { sprite: 'ship', at: [[0.42, 0.59, 190]], motion: 'bob', dur: 4200, amp: 0.006, tilt: 4 },
      { sprite: 'bird', colors: ['#3a5a7a'], n: 3, size: [20, 28], y: [0.15, 0.35], motion: 'drift', dur: 22000, dir: 1, flap: 12, bob: 0.02 },
      { sprite: 'sparkle', colors: ['#ffffff'], n: 9, size: [8, 14], y: [0.62, 0.97], motion: 'twinkle', dur: 2000, even: false },
    ],
  },
  {
    id: 'toon_space',
    name: 'Cosmic Pals',
    dark: true,
    paper: '#2a0f6e',
    bgFn: painted.toonSpace,
    // prettier-ignore
    layers: [
      { sprite: 'star', colors: ['#ffffff', '#ffe066', '#9be7ff'], n: 14, size: [10, 20], motion: 'twinkle', dur: 2800, even: false },
      { sprite: 'planetRing', colors: ['#ffd166', '#7fe7ff'], accents: ['#ff7ab8', '#9d7bff'], at: [[0.8, 0.2, 92], [0.22, 0.7, 70]], motion: 'sway', dur: 7000, amp: 6 },
      { sprite: 'moonlet', colors: ['#e0e6ff', '#ffd6e0'], n: 2, size: [14, 18], motion: 'orbit', dur: 14000, dir: 1, cx: 0.815, cy: 0.723, rx: 0.32, ry: 0.05 },
      { sprite: 'rocketH', n: 1, size: [64], y: [0.46, 0.46], motion: 'drift', dur: 16000, dir: 1, bob: 0.02, tilt: 6 },
      { sprite: 'ufo', colors: ['#b197fc', '#69db7c'], at: [[0.3, 0.52, 80], [0.7, 0.34, 66]], motion: 'bob', dur: 3600, amp: 0.012, tilt: 7 },
      { sprite: 'shoot', colors: ['#ffffff', '#ffe066'], n: 3, size: [90, 130], x: [0.1, 0.6], y: [0.05, 0.4], motion: 'shoot', dur: 7000 },
    ],
  },
  {
    id: 'candy_land',
    name: 'Candy Land',
    dark: false,
    paper: '#ffd6f0',
    bgFn: painted.candyLand,
    // prettier-ignore
    layers: [
      { sprite: 'cumulus', colors: ['#fff4fb'], accents: ['#f6c8e6'], n: 4, size: [150, 230], y: [0.08, 0.4], motion: 'drift', dur: 80000, dir: 1, over: 0.4, bob: 0.005 },
      { sprite: 'gumdrop', colors: ['#ff8fab', '#74c0fc', '#8ce99a', '#ffd43b', '#b197fc'], n: 14, size: [14, 24], motion: 'fall', dur: 12000, sway: 0.03, tilt: 18 },
      { sprite: 'confetti', colors: ['#ff6fa3', '#74c0fc', '#ffe066', '#69db7c'], n: 10, size: [10, 16], motion: 'fall', dur: 9000, sway: 0.05, spin: 2, flip: 2 },
      { sprite: 'lolly', colors: ['#ff8fab', '#b197fc', '#74c0fc'], accents: ['#ffffff', '#fff3a8'], at: [[0.12, 0.8, 70], [0.3, 0.84, 58], [0.5, 0.79, 74], [0.7, 0.85, 60], [0.9, 0.8, 70]], motion: 'sway', dur: 3600, amp: 6 },
      { sprite: 'balloon', colors: ['#ff8fab', '#b197fc', '#74c0fc'], n: 3, size: [34, 44], motion: 'rise', dur: 16000, sway: 0.03, tilt: 7 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff3a8'], n: 8, size: [10, 16], y: [0.05, 0.6], motion: 'twinkle', dur: 2400, even: false },
    ],
  },
  {
    id: 'ocean_sunset',
    name: 'Ocean Sunset',
    dark: true,
    paper: '#6a2f6b',
    bgFn: painted.oceanSunset,
    // prettier-ignore
    layers: [
      { sprite: 'softcloud', colors: ['#ffb08a', '#ff8aa0', '#ffd0a0'], n: 5, size: [280, 400], y: [0.1, 0.55], motion: 'drift', dur: 110000, dir: 1, over: 0.55, bob: 0.003, alpha: 0.45 },
      { sprite: 'wave', colors: ['#ffd9a0', '#e8a0b0'], n: 12, size: [160, 300], y: [0.7, 0.99], motion: 'drift', dur: 38000, dir: 1, over: 0.45, bob: 0.003, waves: 5, alpha: 0.16 },
      { sprite: 'glow', colors: ['#ffe2b0', '#ffc98a'], n: 16, size: [8, 16], x: [0.3, 0.7], y: [0.69, 0.98], motion: 'twinkle', dur: 1900, even: false },
      { sprite: 'bird', colors: ['#2a1038'], n: 3, size: [16, 24], y: [0.4, 0.55], motion: 'drift', dur: 28000, dir: 1, flap: 14, bob: 0.02 },
      { sprite: 'glow', colors: ['#ffd08a'], at: [[0.5, 0.65, 260]], motion: 'sway', dur: 5000, amp: 0, breathe: 0.5, alpha: 0.45 },
    ],
  },
  {
    id: 'milky_way',
    name: 'Milky Way',
    dark: true,
    paper: '#070a1f',
    bgFn: painted.milkyWay,
    // prettier-ignore
    layers: [
      { sprite: 'softcloud', colors: ['#9fb6ff', '#e6c8ff'], at: [[0.35, 0.34, 420], [0.62, 0.3, 360]], motion: 'sway', dur: 9000, amp: 0, breathe: 0.7, alpha: 0.3 },
      { sprite: 'star', colors: ['#ffffff', '#ffe6b8', '#cfe0ff'], n: 14, size: [9, 16], y: [0.02, 0.7], motion: 'twinkle', dur: 3200, even: false },
      { sprite: 'shoot', colors: ['#ffffff', '#cfe0ff'], n: 4, size: [100, 150], x: [0.05, 0.7], y: [0.03, 0.4], motion: 'shoot', dur: 9000 },
      { sprite: 'dot', colors: ['#ffffff'], n: 1, size: [8], y: [0.18, 0.18], motion: 'drift', dur: 70000, dir: 1, bob: 0.004, waves: 1, alpha: 0.9 },
      { sprite: 'glow', colors: ['#ffcf7a', '#eaff9a'], n: 6, size: [10, 16], x: [0.4, 0.95], y: [0.86, 0.95], motion: 'wander', dur: 10000, ax: 0.05, ay: 0.02, even: false },
    ],
  },
  {
    id: 'misty_forest',
    name: 'Misty Forest',
    dark: false,
    paper: '#cfe5dd',
    bgFn: painted.mistyForest,
    // prettier-ignore
    layers: [
      { sprite: 'beam', at: [[0.78, 0.3, 560, '#fff7c9'], [0.62, 0.3, 480, '#fff7c9'], [0.92, 0.28, 520, '#fff7c9']], motion: 'sway', dur: 8000, amp: 3, breathe: 0.6, alpha: 0.3 },
      { sprite: 'softcloud', colors: ['#ffffff', '#eef7f3'], n: 6, size: [300, 440], y: [0.4, 0.9], motion: 'drift', dur: 75000, dir: 1, over: 0.6, bob: 0.006, alpha: 0.6 },
      { sprite: 'glow', colors: ['#fffbe0', '#fff3c0'], n: 16, size: [6, 12], x: [0.1, 0.9], y: [0.25, 0.85], motion: 'wander', dur: 13000, ax: 0.06, ay: 0.04, even: false, alpha: 0.8 },
    ],
  },
  {
    id: 'thunderstorm',
    name: 'Thunderstorm',
    dark: true,
    paper: '#0f1d29',
    bgFn: painted.thunderstorm,
    // prettier-ignore
    layers: [
      { sprite: 'softcloud', colors: ['#050b11', '#16222d', '#2a3d4e'], n: 6, size: [320, 460], y: [0, 0.3], motion: 'drift', dur: 55000, dir: 1, over: 0.7, bob: 0.01, alpha: 0.95 },
      { sprite: 'stormflash', colors: ['#cfe3ff'], accents: ['#ffffff'], labels: ['3'], at: [[0.5, 0.5, 1100]], motion: 'flash', dur: 7300, fine: true },
      { sprite: 'stormflash', colors: ['#cfe3ff'], accents: ['#ffffff'], labels: ['-5'], at: [[0.5, 0.5, 1100]], motion: 'flash', dur: 11300, fine: true },
      { sprite: 'rain', colors: ['#b9cfe4'], n: 22, size: [34, 56], motion: 'fall', dur: 800, from: -0.08, dist: 1.2, slant: -0.1, sway: 0, tilt: 0, angle: 12, spin: 0, alpha: 0.75, even: false },
      { sprite: 'rain', colors: ['#8aa4bd'], n: 14, size: [20, 32], motion: 'fall', dur: 1200, from: -0.08, dist: 1.2, slant: -0.1, sway: 0, tilt: 0, angle: 12, spin: 0, alpha: 0.45, even: false },
    ],
  },
  {
    id: 'campfire',
    name: 'Campfire Night',
    dark: true,
    paper: '#080c1c',
    bgFn: painted.campfire,
    // prettier-ignore
    layers: [
      { sprite: 'glow', colors: ['#ff8a2a'], at: [[0.5, 0.88, 520]], motion: 'sway', dur: 1800, amp: 0, breathe: 0.3, alpha: 0.3 },
      { sprite: 'flame', colors: ['#ff7a1a'], accents: ['#ffd43b'], at: [[0.5, 0.875, 88], [0.46, 0.885, 62], [0.54, 0.885, 66]], motion: 'flicker', dur: 1500 },
      { sprite: 'glow', colors: ['#ffb347', '#ff7a1a'], n: 14, size: [8, 16], x: [0.44, 0.56], motion: 'rise', dur: 5200, from: 0.84, dist: 0.5, sway: 0.05, fadeOut: 0.5 },
      { sprite: 'steam', colors: ['#8a90a8'], n: 3, size: [60, 90], x: [0.47, 0.54], motion: 'rise', dur: 8000, from: 0.78, dist: 0.4, sway: 0.03, fadeIn: 0.3, fadeOut: 0.5, alpha: 0.25 },
      { sprite: 'star', colors: ['#ffffff', '#ffe9b8'], n: 10, size: [8, 14], y: [0.02, 0.62], motion: 'twinkle', dur: 3000, even: false },
      { sprite: 'glow', colors: ['#eaff7a'], n: 5, size: [10, 16], x: [0.6, 0.95], y: [0.7, 0.88], motion: 'wander', dur: 11000, even: false },
    ],
  },
  {
    id: 'snow_cabin',
    name: 'Snowy Cabin',
    dark: true,
    paper: '#14224a',
    bgFn: painted.snowCabin,
    // prettier-ignore
    layers: [
      { sprite: 'glow', colors: ['#ffd27a'], at: [[0.49, 0.78, 200]], motion: 'sway', dur: 3000, amp: 0, breathe: 0.4, alpha: 0.4 },
      { sprite: 'steam', colors: ['#e9f0ff'], n: 4, size: [50, 70], x: [0.6, 0.62], motion: 'rise', dur: 7000, from: 0.65, dist: 0.24, sway: 0.03, fadeIn: 0.2, fadeOut: 0.6, alpha: 0.4 },
      { sprite: 'snowball', colors: ['#ffffff', '#eaf2ff'], n: 22, size: [10, 18], motion: 'fall', dur: 15000, from: -0.05, dist: 1.15, sway: 0.04, alpha: 0.9 },
      { sprite: 'snow', colors: ['#ffffff'], n: 10, size: [20, 32], motion: 'fall', dur: 9500, from: -0.05, dist: 1.15, sway: 0.06, spin: 0.5 },
      { sprite: 'star', colors: ['#ffffff', '#ffe9b8'], n: 8, size: [8, 14], y: [0.02, 0.4], motion: 'twinkle', dur: 3000, even: false },
    ],
  },
  {
    id: 'love_notes',
    name: 'Love Notes',
    dark: false,
    paper: '#ffd0e0',
    bgFn: painted.loveNotes,
    // prettier-ignore
    layers: [
      { sprite: 'envelope', colors: ['#ffffff', '#fff0f5', '#ffe3ec'], accents: ['#ff3d7f', '#e0245e'], n: 9, size: [30, 46], motion: 'rise', dur: 13000, sway: 0.05, tilt: 14 },
      { sprite: 'wingHeart', colors: ['#ff5c8a', '#ff3d7f', '#ff8fb1'], n: 6, size: [28, 40], motion: 'rise', dur: 10000, sway: 0.04, tilt: 8 },
      { sprite: 'heart', colors: ['#ff3d7f'], at: [[0.5, 0.57, 70]], motion: 'pulse', dur: 1600, amp: 0.16 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff3b0'], n: 9, size: [10, 18], y: [0.05, 0.9], motion: 'twinkle', dur: 2400, even: false },
    ],
  },
  {
    id: 'love_moon',
    name: 'Moonlit Love',
    dark: true,
    paper: '#2a1245',
    bgFn: painted.loveMoon,
    // prettier-ignore
    layers: [
      { sprite: 'orb', colors: ['#ffb0d0', '#ffd9a0', '#d9b0ff'], n: 12, size: [14, 26], y: [0.55, 0.95], motion: 'wander', dur: 12000, even: false },
      { sprite: 'heartGlow', colors: ['#ff6fa3', '#ff9ec4'], n: 6, size: [18, 30], motion: 'rise', dur: 12000, from: 0.85, dist: 0.8, sway: 0.05, fadeOut: 0.4 },
      { sprite: 'shoot', colors: ['#ffffff', '#ffd9ec'], n: 3, size: [80, 120], x: [0.05, 0.5], y: [0.04, 0.3], motion: 'shoot', dur: 9000 },
      { sprite: 'star', colors: ['#ffffff', '#ffd9ec'], n: 8, size: [8, 14], y: [0.02, 0.45], motion: 'twinkle', dur: 3000, even: false },
    ],
  },
  {
    id: 'love_birds',
    name: 'Love Birds',
    dark: false,
    paper: '#ff9a8a',
    bgFn: painted.loveBirds,
    // prettier-ignore
    layers: [
      { sprite: 'heart', colors: ['#ff3d6f', '#e0245e', '#ffffff'], n: 9, size: [14, 26], x: [0.41, 0.59], motion: 'rise', dur: 9000, from: 0.62, dist: 0.55, sway: 0.06, fadeOut: 0.4 },
      { sprite: 'bird', colors: ['#8a2a56'], n: 4, size: [20, 30], y: [0.18, 0.45], motion: 'drift', dur: 24000, dir: 1, flap: 13, bob: 0.03 },
      { sprite: 'cumulus', colors: ['#ffe3d8'], accents: ['#f5a8ac'], n: 3, size: [150, 220], y: [0.1, 0.4], motion: 'drift', dur: 90000, dir: 1, over: 0.4, bob: 0.005, alpha: 0.9 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff0c8'], n: 7, size: [10, 16], y: [0.1, 0.55], motion: 'twinkle', dur: 2600, even: false },
    ],
  },
  {
    id: 'ninja_village',
    name: 'Ninja Village',
    dark: false,
    paper: '#ff8a4c',
    bgFn: painted.ninjaVillage,
    // prettier-ignore
    layers: [
      { sprite: 'leaf', colors: ['#3f9a4a', '#6ab04c', '#d98a2b'], n: 14, size: [18, 30], motion: 'fall', dur: 7000, slant: 0.35, sway: 0.06, spin: 1.4, rot: 90 },
      { sprite: 'shuriken', colors: ['#cfd9e4', '#aab6c4'], n: 3, size: [22, 30], y: [0.2, 0.6], motion: 'drift', dur: 4800, dir: 1, bob: 0.01, waves: 1, tilt: 360 },
      { sprite: 'bird', colors: ['#5a1f4a'], n: 4, size: [18, 26], y: [0.1, 0.3], motion: 'drift', dur: 28000, dir: 1, flap: 14, bob: 0.02 },
      { sprite: 'dash', colors: ['#fff2cf'], n: 7, size: [60, 100], y: [0.1, 0.7], motion: 'drift', dur: 3200, dir: 1, over: 0.3, bob: 0, alpha: 0.4, even: false },
    ],
  },
  {
    id: 'spirit_forest',
    name: 'Spirit Forest',
    dark: true,
    paper: '#0a2a2a',
    bgFn: painted.spiritForest,
    // prettier-ignore
    layers: [
      { sprite: 'beam', colors: ['#d8fff1'], at: [[0.3, 0.45, 520], [0.66, 0.45, 600]], motion: 'sway', dur: 9000, amp: 3, breathe: 0.7, alpha: 0.16 },
      { sprite: 'orb', colors: ['#9ff5dc', '#d8fff1', '#baffc9'], n: 16, size: [14, 30], y: [0.3, 0.95], motion: 'wander', dur: 13000, even: false },
      { sprite: 'softcloud', colors: ['#9fe8d4'], n: 3, size: [300, 420], y: [0.55, 0.85], motion: 'drift', dur: 80000, dir: 1, over: 0.6, bob: 0.006, alpha: 0.3 },
      { sprite: 'sparkle', colors: ['#ffffff', '#bff7e6'], n: 8, size: [8, 14], y: [0.05, 0.6], motion: 'twinkle', dur: 2600, even: false },
    ],
  },
  {
    id: 'magic_girl',
    name: 'Magic Sparkle',
    dark: false,
    paper: '#ffb3ec',
    bgFn: painted.magicGirl,
    // prettier-ignore
    layers: [
      { sprite: 'rays', colors: ['#ffffff'], at: [[0.5, 0.39, 900]], motion: 'spin', dur: 90000, dir: 1, alpha: 0.22 },
      { sprite: 'star', colors: ['#fff3a0', '#ffffff', '#ffb3ec'], n: 14, size: [14, 26], motion: 'rise', dur: 9000, sway: 0.05, spin: 0.6 },
      { sprite: 'wand', colors: ['#ffe066', '#ff9ad5'], n: 2, size: [44, 56], at: [[0.14, 0.72, 52], [0.86, 0.7, 48]], motion: 'sway', dur: 3000, amp: 14 },
      { sprite: 'heart', colors: ['#ff6fb5', '#ffffff', '#c78bff'], n: 6, size: [14, 22], motion: 'rise', dur: 12000, sway: 0.05 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff6a8'], n: 12, size: [10, 20], y: [0.04, 0.9], motion: 'twinkle', dur: 1800, even: false, turn: 0.25 },
    ],
  },
  {
    id: 'sunset_crossing',
    name: 'Sunset Crossing',
    dark: true,
    paper: '#ff7a5c',
    bgFn: painted.sunsetCrossing,
    // prettier-ignore
    layers: [
      { sprite: 'glow', colors: ['#ff2d3d'], at: [[0.733, 0.627, 46]], motion: 'twinkle', dur: 1000, lo: 0.05 },
      { sprite: 'glow', colors: ['#ff2d3d'], at: [[0.882, 0.627, 46]], motion: 'twinkle', dur: 1000, lo: 0.05, jit: 0 },
      { sprite: 'bird', colors: ['#2a1540'], n: 5, size: [18, 26], y: [0.18, 0.4], motion: 'drift', dur: 26000, dir: 1, flap: 14, bob: 0.03 },
      { sprite: 'sakura', colors: ['#ffd0dc', '#ffb7c9'], n: 10, size: [12, 20], motion: 'fall', dur: 13000, sway: 0.07, slant: 0.15, spin: 1, rot: 90 },
      { sprite: 'cumulus', colors: ['#ffcbb0'], accents: ['#c9588a'], n: 3, size: [150, 230], y: [0.05, 0.4], motion: 'drift', dur: 100000, dir: 1, over: 0.4, bob: 0.004, alpha: 0.9 },
    ],
  },
  {
    id: 'hanabi_night',
    name: 'Fireworks Night',
    dark: true,
    paper: '#0b1240',
    bgFn: painted.hanabiNight,
    // prettier-ignore
    layers: [
      { sprite: 'burst', colors: ['#ff6b9a'], at: [[0.3, 0.25, 150]], motion: 'ring', dur: 5200, grow: 1.2 },
      { sprite: 'burst', colors: ['#ffd43b'], at: [[0.7, 0.18, 170]], motion: 'ring', dur: 5200, grow: 1.2 },
      { sprite: 'burst', colors: ['#74e0ff'], at: [[0.5, 0.36, 130]], motion: 'ring', dur: 5200, grow: 1.2 },
      { sprite: 'burst', colors: ['#b2f2bb'], at: [[0.2, 0.42, 110]], motion: 'ring', dur: 5200, grow: 1.2 },
      { sprite: 'burst', colors: ['#c9a0ff'], at: [[0.82, 0.4, 120]], motion: 'ring', dur: 5200, grow: 1.2 },
      { sprite: 'chochin', colors: ['#ff7a5c', '#ffb35a'], at: [[0.12, 0.6, 46], [0.5, 0.64, 46], [0.88, 0.6, 46]], motion: 'sway', dur: 4600, amp: 5 },
      { sprite: 'star', colors: ['#ffffff', '#cfe0ff'], n: 8, size: [8, 14], y: [0.02, 0.4], motion: 'twinkle', dur: 3000, even: false },
    ],
  },
  {
    id: 'crayon_doodle',
    name: 'Crayon Doodle',
    dark: false,
    paper: '#fff6dc',
    bgFn: painted.crayonDoodle,
    // prettier-ignore
    layers: [
      { sprite: 'doodleStar', colors: ['#ffb703', '#ff5d8f', '#5aa9e6', '#5bd16a'], n: 9, size: [22, 36], y: [0.04, 0.5], motion: 'twinkle', dur: 1700, even: false, lo: 0.3 },
      { sprite: 'balloon', colors: ['#ff5d8f', '#5aa9e6', '#ffb703'], n: 3, size: [38, 50], motion: 'rise', dur: 15000, sway: 0.04, tilt: 8 },
      { sprite: 'butterfly', colors: ['#ff8fab', '#5aa9e6'], accents: ['#ffb703', '#b388ff'], n: 2, size: [30, 38], x: [0.2, 0.8], y: [0.5, 0.8], motion: 'wander', dur: 11000, ax: 0.14, ay: 0.07, blink: 0, flap: 13, tilt: 12 },
      { sprite: 'bee', n: 2, size: [24, 30], x: [0.15, 0.8], y: [0.55, 0.85], motion: 'wander', dur: 8000, ax: 0.12, ay: 0.05, blink: 0, tilt: 10 },
      { sprite: 'flower', colors: ['#ff5d8f', '#b388ff', '#ff9500'], n: 4, size: [30, 40], y: [0.9, 0.97], motion: 'sway', dur: 3000, amp: 7 },
    ],
  },
  {
    id: 'gadget_sky',
    name: 'Gadget Sky',
    dark: false,
    paper: '#9fd9ff',
    bgFn: painted.gadgetSky,
    // prettier-ignore
    layers: [
      { sprite: 'gear', colors: ['#ffb703', '#8fa6c4', '#ff8a5c'], n: 6, size: [24, 40], motion: 'rise', dur: 14000, sway: 0.03, spin: 1.5 },
      { sprite: 'bulb', colors: ['#ffe066', '#fff3a0'], n: 3, size: [30, 40], motion: 'rise', dur: 12000, sway: 0.04, tilt: 10 },
      { sprite: 'rocketH', n: 1, size: [54], y: [0.3, 0.3], motion: 'drift', dur: 17000, dir: 1, bob: 0.03, tilt: 8 },
      { sprite: 'balloon', colors: ['#ff6b81', '#ffd43b', '#4dabf7'], n: 3, size: [36, 46], motion: 'rise', dur: 17000, sway: 0.03, tilt: 7 },
      { sprite: 'cumulus', colors: ['#ffffff'], accents: ['#c4e3f7'], n: 3, size: [150, 230], y: [0.08, 0.7], motion: 'drift', dur: 70000, dir: 1, over: 0.4, bob: 0.005, alpha: 0.92 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff3a0'], n: 8, size: [10, 16], y: [0.05, 0.9], motion: 'twinkle', dur: 2200, even: false },
    ],
  },
  {
    id: 'dino_island',
    name: 'Dino Island',
    dark: false,
    paper: '#7fd8ff',
    bgFn: painted.dinoIsland,
    // prettier-ignore
    layers: [
      { sprite: 'toonCloud', colors: ['#ffffff'], accents: ['#9bd4f2'], n: 3, size: [100, 150], y: [0.06, 0.3], motion: 'drift', dur: 70000, dir: 1, over: 0.3, bob: 0.005 },
      { sprite: 'steam', colors: ['#8a7f7a'], n: 4, size: [60, 90], x: [0.73, 0.76], motion: 'rise', dur: 7000, from: 0.44, dist: 0.3, sway: 0.03, fadeIn: 0.15, fadeOut: 0.6, alpha: 0.6 },
      { sprite: 'flame', colors: ['#ff7a3d', '#ff9a4d'], accents: ['#ffe066'], n: 6, size: [10, 18], x: [0.7, 0.78], motion: 'rise', dur: 3500, from: 0.44, dist: 0.16, sway: 0.02, fadeOut: 0.5 },
      { sprite: 'pteros', colors: ['#7a5a8a', '#4a7a6a'], n: 3, size: [36, 50], y: [0.18, 0.4], motion: 'drift', dur: 24000, dir: 1, flap: 9, bob: 0.03 },
      { sprite: 'wave', colors: ['#ffffff'], n: 8, size: [90, 150], y: [0.672, 0.7], motion: 'drift', dur: 28000, dir: 1, over: 0.3, bob: 0.003, waves: 5, alpha: 0.5 },
    ],
  },
  {
    id: 'rainbow_sunny',
    name: 'Rainbow Sunny',
    dark: false,
    paper: '#a8e6ff',
    bgFn: painted.rainbowSunny,
    // prettier-ignore
    layers: [
      { sprite: 'rays', colors: ['#fff3a3'], at: [[0.82, 0.12, 300]], motion: 'spin', dur: 40000, dir: 1, alpha: 0.7 },
      { sprite: 'sunface', at: [[0.82, 0.12, 120]], motion: 'bob', dur: 3200, amp: 0.006, tilt: 5 },
      { sprite: 'toonCloud', colors: ['#ffffff'], accents: ['#8fcdf0'], n: 4, size: [100, 170], y: [0.06, 0.5], motion: 'drift', dur: 60000, dir: 1, over: 0.3, bob: 0.006 },
      { sprite: 'heart', colors: ['#ff6b8a', '#ffffff', '#9775fa'], n: 6, size: [14, 22], motion: 'rise', dur: 12000, from: 1, dist: 1.15, sway: 0.05 },
      { sprite: 'butterfly', colors: ['#ff8fab', '#74c0fc', '#ffd43b'], accents: ['#b197fc', '#ff922b'], n: 3, size: [26, 34], x: [0.15, 0.85], y: [0.55, 0.85], motion: 'wander', dur: 12000, ax: 0.14, ay: 0.07, blink: 0, flap: 14, tilt: 12 },
      { sprite: 'flower', colors: ['#ff8fab', '#ffffff', '#ffa94d', '#b197fc'], n: 8, size: [26, 38], y: [0.93, 0.98], motion: 'sway', dur: 3000, amp: 7 },
    ],
  },
  {
    id: 'monster_party',
    name: 'Monster Party',
    dark: true,
    paper: '#3a1a6a',
    bgFn: painted.monsterParty,
    // prettier-ignore
    layers: [
      { sprite: 'monster', accents: ['#ffd84d'], at: [[0.2, 0.83, 82, '#7dffa0'], [0.5, 0.85, 96, '#ff8fab'], [0.8, 0.83, 82, '#4cc9f0']], motion: 'bob', dur: 1400, amp: 0.012, tilt: 6 },
      { sprite: 'monster', colors: ['#b388ff', '#ffa94d'], accents: ['#ffffff', '#ffd84d'], at: [[0.07, 0.66, 56], [0.93, 0.68, 56]], motion: 'bob', dur: 1800, amp: 0.014, tilt: 8 },
      { sprite: 'confetti', colors: ['#ff5d8f', '#ffd84d', '#4cc9f0', '#7dffa0', '#b388ff'], n: 18, size: [10, 16], motion: 'fall', dur: 9000, sway: 0.05, spin: 2, flip: 3 },
      { sprite: 'balloon', colors: ['#ff5d8f', '#ffd84d', '#4cc9f0', '#7dffa0'], n: 4, size: [36, 46], motion: 'rise', dur: 14000, sway: 0.03, tilt: 8 },
      { sprite: 'bokeh', colors: ['#ff5d8f', '#4cc9f0', '#ffd84d'], n: 8, size: [20, 40], y: [0.2, 0.7], motion: 'twinkle', dur: 2400, even: false, alpha: 0.5 },
    ],
  },
  {
    id: 'golden_savanna',
    name: 'Golden Savanna',
    dark: false,
    paper: '#ffb066',
    bgFn: painted.goldenSavanna,
    // prettier-ignore
    layers: [
      { sprite: 'bird', colors: ['#4a1a24'], n: 6, size: [16, 24], y: [0.16, 0.42], motion: 'drift', dur: 28000, dir: 1, flap: 14, bob: 0.03 },
      { sprite: 'glow', colors: ['#fff0c0', '#ffd58a'], n: 14, size: [8, 16], y: [0.5, 0.95], motion: 'wander', dur: 15000, ax: 0.07, ay: 0.03, even: false },
      { sprite: 'grass', colors: ['#3a1a10', '#5a2a18', '#2a1016'], n: 12, size: [40, 64], y: [0.93, 0.99], motion: 'sway', dur: 3200, amp: 5 },
      { sprite: 'cumulus', colors: ['#ffe2bd'], accents: ['#ef9a74'], n: 3, size: [150, 230], y: [0.08, 0.4], motion: 'drift', dur: 110000, dir: 1, over: 0.4, bob: 0.004, alpha: 0.85 },
    ],
  },
  {
    id: 'ember_mountain',
    name: 'Ember Mountain',
    dark: true,
    paper: '#2a0a0a',
    bgFn: painted.emberMountain,
    // prettier-ignore
    layers: [
      { sprite: 'glow', colors: ['#ff8a3a'], at: [[0.5, 0.42, 160]], motion: 'pulse', dur: 3000, amp: 0.2, alpha: 0.7 },
      { sprite: 'glow', colors: ['#ffb347', '#ff7a2a', '#ff5a1a'], n: 26, size: [8, 16], x: [0.38, 0.62], motion: 'rise', dur: 6500, from: 0.46, dist: 0.5, sway: 0.09, fadeOut: 0.5 },
      { sprite: 'softcloud', colors: ['#3a1a16', '#5a2a20'], n: 3, size: [200, 300], x: [0.45, 0.55], motion: 'rise', dur: 16000, from: 0.46, dist: 0.55, sway: 0.05, fadeIn: 0.3, fadeOut: 0.5, alpha: 0.7 },
      { sprite: 'star', colors: ['#ffd9c0'], n: 6, size: [8, 12], y: [0.02, 0.28], motion: 'twinkle', dur: 3000, even: false },
    ],
  },
];
