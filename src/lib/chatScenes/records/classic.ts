import * as painted from '../backgrounds';
import type { ChatSceneRecord } from '../types';

/** The first scenes. Three of them are still offered; the others show where a chat has them. */
export const classic: ChatSceneRecord[] = [
  {
    id: 'love_bloom',
    name: 'Love Bloom',
    dark: false,
    paper: '#ffb3cb',
    bgFn: painted.loveBloom,
    // prettier-ignore
    layers: [
      { sprite: 'ring', colors: ['#ffffff'], at: [[0.5, 0.3, 230]], motion: 'ring', dur: 3200, grow: 1.1, alpha: 0.7 },
      { sprite: 'heart', colors: ['#ff3d7f', '#ff6fa3', '#ffffff', '#e0245e', '#ffb3c7'], n: 12, size: [16, 34], motion: 'rise', dur: 11000, sway: 0.05, alpha: 0.95 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff3b0'], n: 8, y: [0.05, 0.6], size: [10, 18], motion: 'twinkle', dur: 2600, even: false },
    ],
  },
  {
    id: 'heartbeat',
    name: 'Heartbeat',
    dark: true,
    paper: '#2a0712',
    bgFn: painted.heartbeat,
    // prettier-ignore
    layers: [
      { sprite: 'ring', colors: ['#ff2d55'], at: [[0.5, 0.38, 170], [0.5, 0.38, 170]], motion: 'ring', dur: 2400, grow: 1.4, alpha: 0.8 },
      { sprite: 'heartGlow', colors: ['#ff2d55'], at: [[0.5, 0.38, 190]], motion: 'pulse', dur: 1100, amp: 0.14 },
      { sprite: 'heart', colors: ['#ff2d55', '#ff5c7c', '#a4133c'], n: 7, size: [10, 18], motion: 'twinkle', dur: 3400, even: false, alpha: 0.7 },
    ],
  },
  {
    id: 'rose_petals',
    name: 'Rose Petals',
    dark: true,
    paper: '#4a0a1c',
    bgFn: painted.rosePetals,
    // prettier-ignore
    layers: [
      { sprite: 'petal', colors: ['#d7263d', '#ff4d6d', '#a4133c', '#ff758f'], n: 15, size: [14, 28], motion: 'fall', dur: 12000, sway: 0.07, spin: 1.3, rot: 90 },
    ],
  },
  {
    id: 'cupid_clouds',
    name: 'Cupid Clouds',
    dark: false,
    paper: '#d4c9ff',
    bgFn: painted.cupidClouds,
    // prettier-ignore
    layers: [
      { sprite: 'cloud', colors: ['#ffffff'], n: 4, y: [0.08, 0.6], size: [100, 160], motion: 'drift', dur: 42000, dir: 1, alpha: 0.75 },
      { sprite: 'wingHeart', colors: ['#ff5c8a', '#ff8fb1', '#f03e75'], n: 5, y: [0.12, 0.72], size: [46, 62], motion: 'drift', dur: 15000, flap: 7, bob: 0.03, tilt: 6, alternate: true },
      { sprite: 'sparkle', colors: ['#ffffff'], n: 8, size: [10, 16], motion: 'twinkle', dur: 2800, even: false },
    ],
  },
  {
    id: 'candy_hearts',
    name: 'Candy Hearts',
    dark: false,
    paper: '#ffe4ef',
    bgFn: painted.candyHearts,
    // prettier-ignore
    layers: [
      { sprite: 'candy', colors: ['#ffc6d9', '#c8f0d8', '#fff1a8', '#d9c8ff', '#bde4ff', '#ffd8b5'], accents: ['#e64980', '#c2255c', '#f06595'], n: 11, size: [48, 62], motion: 'fall', dur: 17000, sway: 0.03, tilt: 14, labels: ['LOVE', 'XOXO', 'CUTIE', 'BFF', 'MINE', 'HUG ME', 'UR SWEET', 'KISS', 'BE MINE', 'SMILE'] },
    ],
  },
  {
    id: 'lantern_night',
    name: 'Lantern Night',
    dark: true,
    paper: '#2a1d52',
    bgFn: painted.lanternNight,
    // prettier-ignore
    layers: [
      { sprite: 'lantern', colors: ['#ff9f43', '#ffb347', '#ff7b54'], n: 10, size: [36, 58], motion: 'rise', dur: 20000, sway: 0.025, tilt: 5, fadeOut: 0.3 },
      { sprite: 'sparkle', colors: ['#fff3cf'], n: 7, y: [0.02, 0.45], size: [8, 13], motion: 'twinkle', dur: 3000, even: false },
    ],
  },
  {
    id: 'starry_night',
    name: 'Starry Night',
    dark: true,
    paper: '#101a3d',
    bgFn: painted.starryNight,
    // prettier-ignore
    layers: [
      { sprite: 'star', colors: ['#ffffff', '#fff3b0', '#cfe0ff'], n: 14, y: [0.03, 0.62], size: [14, 26], motion: 'twinkle', dur: 3600, even: false, turn: 0.1 },
      { sprite: 'shoot', colors: ['#ffffff'], at: [[0.05, 0.08, 90], [0.4, 0.2, 70]], motion: 'shoot', dur: 7000, dx: 0.55, dy: 0.18 },
    ],
  },
  {
    id: 'northern_lights',
    name: 'Northern Lights',
    dark: true,
    paper: '#062a33',
    bgFn: painted.northernLights,
    // prettier-ignore
    layers: [
      { sprite: 'ribbon', colors: ['#3dffb0'], accents: ['#8a5cff'], at: [[0.5, 0.22, 520], [0.35, 0.34, 460, '#33e6ff'], [0.65, 0.12, 420, '#b066ff']], motion: 'sway', dur: 9000, amp: 4, ax: 0.06, breathe: 0.5 },
      { sprite: 'star', colors: ['#ffffff'], n: 8, y: [0.02, 0.55], size: [10, 18], motion: 'twinkle', dur: 3000, even: false },
    ],
  },
  {
    id: 'under_sea',
    name: 'Under the Sea',
    dark: true,
    paper: '#0a6aa8',
    bgFn: painted.underSea,
    // prettier-ignore
    layers: [
      { sprite: 'bubble', colors: ['#dff8ff'], n: 12, size: [8, 22], motion: 'rise', dur: 9000, sway: 0.02, tilt: 0, alpha: 0.9 },
      { sprite: 'fish', colors: ['#ff9f1c', '#ffd23f', '#ff5d8f', '#4ce0b3'], accents: ['#ff5400', '#f77f00', '#e63946'], n: 5, y: [0.25, 0.8], size: [52, 70], motion: 'drift', dur: 19000, bob: 0.02, tilt: 4, alternate: true, face: true },
    ],
  },
  {
    id: 'snow_day',
    name: 'Snow Day',
    dark: false,
    paper: '#c3d4ea',
    bgFn: painted.snowDay,
    // prettier-ignore
    layers: [
      { sprite: 'snow', colors: ['#ffffff'], n: 12, size: [14, 26], motion: 'fall', dur: 13000, sway: 0.05, spin: 0.4 },
      { sprite: 'snowball', colors: ['#ffffff'], n: 10, size: [6, 10], motion: 'fall', dur: 9000, sway: 0.03, alpha: 0.9 },
    ],
  },
  {
    id: 'rainy_city',
    name: 'Rainy City',
    dark: true,
    paper: '#132238',
    bgFn: painted.rainyCity,
    // prettier-ignore
    layers: [
      { sprite: 'rain', colors: ['#a9c7ff', '#d6e4ff'], n: 18, size: [30, 54], motion: 'fall', dur: 1500, sway: 0, tilt: 0, rot: 0, fadeIn: 0.02, fadeOut: 0.05, alpha: 0.55, even: false },
      { sprite: 'ring', colors: ['#a9c7ff'], n: 4, y: [0.95, 0.99], size: [16, 24], motion: 'ring', dur: 1800, grow: 1.2, even: false, alpha: 0.6 },
    ],
  },
  {
    id: 'firefly_woods',
    name: 'Firefly Woods',
    dark: true,
    paper: '#0c1f17',
    bgFn: painted.fireflyWoods,
    // prettier-ignore
    layers: [
      { sprite: 'glow', colors: ['#eaff7a', '#c6ff5a', '#fff38a'], n: 15, y: [0.15, 0.9], size: [18, 30], motion: 'wander', dur: 9000, ax: 0.07, ay: 0.05, blink: 2, even: false },
    ],
  },
  {
    id: 'sakura',
    name: 'Sakura',
    dark: false,
    paper: '#ffe0ea',
    bgFn: painted.sakura,
    // prettier-ignore
    layers: [
      { sprite: 'sakura', colors: ['#ffb7c5', '#ff9eb5', '#ffd1dc', '#ffc2d4'], n: 15, size: [14, 24], motion: 'fall', dur: 14000, sway: 0.09, spin: 1.1, rot: 90 },
    ],
  },
  {
    id: 'autumn_walk',
    name: 'Autumn Walk',
    dark: false,
    paper: '#f7b267',
    bgFn: painted.autumnWalk,
    // prettier-ignore
    layers: [
      { sprite: 'maple', colors: ['#d9480f', '#f59f00', '#c92a2a', '#e8590c', '#fab005'], n: 13, size: [22, 36], motion: 'fall', dur: 11000, sway: 0.08, spin: 1.4, rot: 90 },
    ],
  },
  {
    id: 'cloud_nine',
    name: 'Cloud Nine',
    dark: false,
    paper: '#8fcaff',
    bgFn: painted.cloudNine,
    // prettier-ignore
    layers: [
      { sprite: 'rays', colors: ['#ffe066'], at: [[0.846, 0.118, 230]], motion: 'spin', dur: 40000, dir: 1, alpha: 0.55 },
      { sprite: 'cloud', colors: ['#ffffff'], n: 6, y: [0.18, 0.85], size: [90, 170], motion: 'drift', dur: 38000, dir: 1, alpha: 0.95 },
      { sprite: 'bird', colors: ['#34495e'], n: 3, y: [0.1, 0.4], size: [22, 30], motion: 'drift', dur: 17000, flap: 9, dir: 1 },
    ],
  },
  {
    id: 'golden_hour',
    name: 'Golden Hour',
    dark: false,
    paper: '#ff9a6b',
    bgFn: painted.goldenHour,
    // prettier-ignore
    layers: [
      { sprite: 'dash', colors: ['#ffe29a', '#ffffff'], n: 10, x: [0.3, 0.7], y: [0.6, 0.88], size: [16, 30], motion: 'twinkle', dur: 2400, even: false },
      { sprite: 'bird', colors: ['#2a1540'], n: 3, y: [0.12, 0.35], size: [24, 34], motion: 'drift', dur: 16000, flap: 6, bob: 0.03, dir: 1 },
    ],
  },
  {
    id: 'koi_pond',
    name: 'Koi Pond',
    dark: true,
    paper: '#0f5257',
    bgFn: painted.koiPond,
    // prettier-ignore
    layers: [
      { sprite: 'ring', colors: ['#bdf2ec'], n: 3, y: [0.2, 0.85], size: [40, 60], motion: 'ring', dur: 5000, grow: 1.6, even: false, alpha: 0.6 },
      { sprite: 'koi', colors: ['#ff6b1a', '#e63946', '#ffb703', '#ff8c42'], accents: ['#ff6b1a', '#ffffff', '#e63946'], n: 4, y: [0.2, 0.85], size: [84, 104], motion: 'drift', dur: 22000, bob: 0.04, tilt: 10, alternate: true, face: true },
    ],
  },
  {
    id: 'meadow',
    name: 'Butterfly Meadow',
    dark: false,
    paper: '#dff5ff',
    bgFn: painted.meadow,
    // prettier-ignore
    layers: [
      { sprite: 'butterfly', colors: ['#ff8fab', '#74c0fc', '#ffd43b', '#b197fc', '#ff922b'], accents: ['#f783ac', '#4dabf7', '#fab005'], n: 7, y: [0.12, 0.75], size: [40, 56], motion: 'wander', dur: 11000, ax: 0.14, ay: 0.08, blink: 0, flap: 14, tilt: 12, even: false },
    ],
  },
  {
    id: 'jelly_drift',
    name: 'Jelly Drift',
    dark: true,
    paper: '#170a36',
    bgFn: painted.jellyDrift,
    // prettier-ignore
    layers: [
      { sprite: 'jelly', colors: ['#ff8fd8', '#9d8cff', '#7fe7ff', '#ffb3e6'], n: 6, size: [72, 120], motion: 'rise', dur: 24000, sway: 0.03, tilt: 6, wobble: 0.08, alpha: 0.9 },
      { sprite: 'glow', colors: ['#9ad8ff', '#ff9ad5'], n: 12, size: [8, 14], motion: 'twinkle', dur: 3200, even: false },
    ],
  },
  {
    id: 'retro_drive',
    name: 'Retro Drive',
    dark: true,
    paper: '#2a0a4a',
    bgFn: painted.retroDrive,
    // prettier-ignore
    layers: [
      { sprite: 'hline', colors: ['#ff4fd8'], at: [[0.5, 0, 800], [0.5, 0, 800], [0.5, 0, 800], [0.5, 0, 800], [0.5, 0, 800], [0.5, 0, 800]], motion: 'grid', dur: 2600, top: 0.535, alpha: 0.85 },
      { sprite: 'sparkle', colors: ['#ffffff', '#ffb3f0'], n: 8, y: [0.02, 0.3], size: [8, 14], motion: 'twinkle', dur: 2600, even: false },
    ],
  },
  {
    id: 'orbit',
    name: 'Orbit',
    dark: true,
    paper: '#070a1c',
    bgFn: painted.orbit,
    // prettier-ignore
    layers: [
      { sprite: 'moonlet', colors: ['#e0e6ff', '#ffd6e0'], at: [[0, 0, 26, '#e0e6ff', 1], [0, 0, 18, '#ffd6e0', 0.75]], motion: 'orbit', dur: 14000, cx: 0.5, cy: 0.355, rx: 0.42, ry: 0.07, dir: 1, even: true },
      { sprite: 'rocket', colors: ['#fff'], at: [[0.1, 0.72, 40]], motion: 'shoot', dur: 16000, dx: 0.8, dy: -0.45 },
      { sprite: 'star', colors: ['#ffffff', '#cfe0ff'], n: 10, size: [10, 18], motion: 'twinkle', dur: 3000, even: false },
    ],
  },
  {
    id: 'disco_night',
    name: 'Disco Night',
    dark: true,
    paper: '#22003f',
    bgFn: painted.discoNight,
    // prettier-ignore
    layers: [
      { sprite: 'disco', colors: ['#fff'], at: [[0.5, 0.115, 120]], motion: 'spin', dur: 6000, dir: 1 },
      { sprite: 'glow', colors: ['#ff4fd8', '#4fd8ff', '#ffe14f', '#9d4fff'], n: 14, y: [0.15, 0.95], size: [26, 50], motion: 'wander', dur: 6000, ax: 0.18, ay: 0.08, blink: 1.5, even: false, alpha: 0.8 },
    ],
  },
  {
    id: 'lava_lamp',
    name: 'Lava Lamp',
    dark: true,
    paper: '#5a1a6e',
    bgFn: painted.lavaLamp,
    // prettier-ignore
    layers: [
      { sprite: 'blob', colors: ['#ffb703', '#fb8500', '#ff006e', '#ff5d8f'], n: 7, size: [100, 180], motion: 'rise', dur: 22000, from: 1.25, dist: 1.5, sway: 0.08, tilt: 30, wobble: 0.14, fadeIn: 0.05, fadeOut: 0.1, alpha: 0.85 },
    ],
  },
  {
    id: 'bubblegum',
    name: 'Bubblegum',
    dark: false,
    paper: '#f6d6ff',
    bgFn: painted.bubblegum,
    // prettier-ignore
    layers: [
      { sprite: 'soap', colors: ['#fff'], n: 10, size: [34, 76], motion: 'rise', dur: 15000, sway: 0.05, tilt: 0, wobble: 0.06 },
      { sprite: 'sparkle', colors: ['#ffffff'], n: 8, size: [10, 16], motion: 'twinkle', dur: 2400, even: false },
    ],
  },
  {
    id: 'party_time',
    name: 'Party Time',
    dark: false,
    paper: '#ffe9a8',
    bgFn: painted.partyTime,
    // prettier-ignore
    layers: [
      { sprite: 'balloon', colors: ['#ff4d6d', '#4dabf7', '#51cf66', '#b197fc', '#ff922b'], n: 5, size: [72, 92], motion: 'rise', dur: 17000, sway: 0.03, tilt: 8 },
      { sprite: 'confetti', colors: ['#ff4d6d', '#4dabf7', '#51cf66', '#b197fc', '#ff922b', '#f06595'], n: 12, size: [10, 16], motion: 'fall', dur: 7000, sway: 0.05, spin: 3, flip: 3 },
      { sprite: 'streamer', colors: ['#ff4d6d', '#4dabf7', '#b197fc'], n: 5, size: [22, 30], motion: 'fall', dur: 9000, sway: 0.04, spin: 1 },
    ],
  },
  {
    id: 'hacker',
    name: 'Hacker',
    dark: true,
    paper: '#020b04',
    bgFn: painted.hacker,
    // prettier-ignore
    layers: [
      { sprite: 'code', colors: ['#1aff5a', '#00d13f', '#39ff88'], n: 12, x: [0.03, 0.97], size: [110, 190], motion: 'fall', dur: 5200, from: -0.2, dist: 1.45, sway: 0, tilt: 0, fadeIn: 0.05, fadeOut: 0.12, alpha: 0.75, even: false },
    ],
  },
  {
    id: 'eight_bit',
    name: '8-Bit World',
    dark: false,
    paper: '#5c94fc',
    bgFn: painted.eightBit,
    // prettier-ignore
    layers: [
      { sprite: 'pixCloud', colors: ['#fff'], n: 4, y: [0.08, 0.5], size: [70, 110], motion: 'drift', dur: 34000, dir: 1, bob: 0 },
      { sprite: 'coin', colors: ['#fff'], at: [[0.2, 0.55, 36], [0.3, 0.5, 36], [0.4, 0.45, 36], [0.8, 0.35, 36], [0.72, 0.35, 36]], motion: 'bob', dur: 2000, amp: 0.008, tilt: 0, flip: 1 },
    ],
  },
  {
    id: 'lofi_beats',
    name: 'Lo-fi Beats',
    dark: true,
    paper: '#3a2754',
    bgFn: painted.lofiBeats,
    // prettier-ignore
    layers: [
      { sprite: 'eq', colors: ['#ff8ad8', '#8ad8ff', '#ffd58a'], at: [[0.3, 0.995, 70], [0.36, 0.995, 70], [0.42, 0.995, 70], [0.48, 0.995, 70], [0.54, 0.995, 70], [0.6, 0.995, 70], [0.66, 0.995, 70], [0.72, 0.995, 70]], motion: 'eq', dur: 3000, alpha: 0.85 },
      { sprite: 'note', colors: ['#ffd6f5', '#d6f0ff', '#fff0c2'], n: 6, size: [28, 38], motion: 'rise', dur: 12000, from: 0.9, dist: 0.9, sway: 0.05 },
    ],
  },
  {
    id: 'paper_planes',
    name: 'Paper Planes',
    dark: false,
    paper: '#f5f9ff',
    bgFn: painted.paperPlanes,
    // prettier-ignore
    layers: [
      { sprite: 'plane', colors: ['#ffd6e0', '#cfe8ff', '#fff1a8', '#d3f9d8'], n: 4, y: [0.1, 0.85], size: [64, 84], motion: 'drift', dur: 16000, bob: 0.05, tilt: 10, dir: 1 },
    ],
  },
  {
    id: 'sleepy_kitty',
    name: 'Sleepy Kitty',
    dark: true,
    paper: '#2b2d42',
    bgFn: painted.sleepyKitty,
    // prettier-ignore
    layers: [
      { sprite: 'zzz', colors: ['#f2c6de', '#ffffff'], n: 3, x: [0.36, 0.42], size: [18, 28], motion: 'rise', dur: 6000, from: 0.5, dist: 0.2, sway: 0.03, tilt: 10 },
      { sprite: 'steam', colors: ['#ffffff'], n: 2, x: [0.76, 0.79], size: [22, 26], motion: 'rise', dur: 4000, from: 0.49, dist: 0.08, sway: 0.01, tilt: 6, alpha: 0.6 },
      { sprite: 'star', colors: ['#fff6d6'], n: 5, x: [0.3, 0.7], y: [0.2, 0.5], size: [10, 16], motion: 'twinkle', dur: 3000, even: false },
    ],
  },
  {
    id: 'spooky',
    name: 'Spooky Night',
    dark: true,
    paper: '#1a1233',
    bgFn: painted.spooky,
    // prettier-ignore
    layers: [
      { sprite: 'bat', colors: ['#0a0612'], n: 5, y: [0.08, 0.5], size: [42, 58], motion: 'drift', dur: 13000, flap: 9, bob: 0.04, alternate: true },
      { sprite: 'ghost', colors: ['#f4f0ff'], at: [[0.8, 0.6, 50], [0.15, 0.42, 40]], motion: 'bob', dur: 4200, amp: 0.02, tilt: 8, alpha: 0.85 },
    ],
  },
];
