import * as painted from '../backgrounds';
import type { ChatSceneRecord } from '../types';

/** Pip, Juno, Biscuit and Tavi live here. */
export const third: ChatSceneRecord[] = [
  {
    id: 'toon_sky_hop',
    name: 'Sky Hop',
    dark: false,
    paper: '#7ccbff',
    bgFn: painted.toonSkyHop,
    // prettier-ignore
    layers: [
      { sprite: 'rays', colors: ['#fff6a0'], at: [[0.82, 0.14, 440]], motion: 'spin', dur: 60000, dir: 1, alpha: 0.4 },
      { sprite: 'cumulus', colors: ['#ffffff'], accents: ['#cfe9f7'], n: 3, size: [150, 230], y: [0.06, 0.6], motion: 'drift', dur: 90000, dir: 1, over: 0.4, bob: 0.005, alpha: 0.92 },
      { sprite: 'pipFly', at: [[0.2, 0.26, 120]], motion: 'drift', dur: 17000, dir: 1, bob: 0.03, tilt: 8 },
      { sprite: 'pipFly', at: [[0.5, 0.48, 84]], motion: 'drift', dur: 25000, dir: -1, bob: 0.03, tilt: 8 },
      { sprite: 'pipFly', at: [[0.5, 0.64, 62]], motion: 'drift', dur: 33000, dir: 1, bob: 0.02, tilt: 6 },
      { sprite: 'bird', colors: ['#4a6a8a'], n: 4, size: [16, 24], y: [0.1, 0.4], motion: 'drift', dur: 24000, dir: 1, flap: 13, bob: 0.03 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff6a0'], n: 8, size: [10, 18], y: [0.05, 0.7], motion: 'twinkle', dur: 2600, even: false },
    ],
  },
  {
    id: 'dorayaki_rain',
    name: 'Sweet Bean Rain',
    dark: false,
    paper: '#ffcf80',
    bgFn: painted.dorayakiRain,
    // prettier-ignore
    layers: [
      { sprite: 'beanCake', n: 12, size: [34, 56], motion: 'fall', dur: 9000, sway: 0.03, spin: 0.6, rot: 30 },
      { sprite: 'pip', at: [[0.16, 0.9, 140], [0.86, 0.92, 116]], motion: 'bob', dur: 3200, amp: 0.008, tilt: 5 },
      { sprite: 'heart', colors: ['#ff6f91', '#ffffff'], n: 6, size: [16, 28], motion: 'rise', dur: 11000, sway: 0.05 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff3b0'], n: 10, size: [10, 18], y: [0.05, 0.8], motion: 'twinkle', dur: 2400, even: false },
    ],
  },
  {
    id: 'time_tunnel',
    name: 'Time Tunnel',
    dark: true,
    paper: '#1a0a3a',
    bgFn: painted.timeTunnel,
    // prettier-ignore
    layers: [
      { sprite: 'warp', colors: ['#9d7ad2'], accents: ['#5ec8e5'], at: [[0.5, 0.5, 900]], motion: 'spin', dur: 24000, dir: 1, alpha: 0.14 },
      { sprite: 'warp', colors: ['#ff7fb0'], accents: ['#8dffd6'], at: [[0.5, 0.5, 520]], motion: 'spin', dur: 16000, dir: -1, alpha: 0.2 },
      { sprite: 'clock', n: 6, size: [34, 54], motion: 'orbit', dur: 22000, dir: 1, cx: 0.5, cy: 0.5, rx: 0.42, ry: 0.3 },
      { sprite: 'pipFly', at: [[0.5, 0.5, 150]], motion: 'bob', dur: 4200, amp: 0.02, tilt: 8 },
      { sprite: 'sparkle', colors: ['#ffffff', '#ffe066', '#9be7ff'], n: 14, size: [10, 20], y: [0.02, 0.98], motion: 'twinkle', dur: 2200, even: false },
    ],
  },
  {
    id: 'door_field',
    name: 'Magic Door Field',
    dark: true,
    paper: '#3a2a7a',
    bgFn: painted.doorField,
    // prettier-ignore
    layers: [
      { sprite: 'glow', colors: ['#fff6a8'], at: [[0.74, 0.76, 220]], motion: 'pulse', dur: 3000, amp: 0.16, alpha: 0.45 },
      { sprite: 'sparkle', colors: ['#ffffff', '#fff6a8', '#ff9ad5'], n: 10, size: [10, 18], x: [0.66, 0.84], motion: 'rise', dur: 5200, from: 0.82, dist: 0.3, sway: 0.04, fadeOut: 0.5 },
      { sprite: 'pip', at: [[0.23, 0.7, 120]], motion: 'bob', dur: 3000, amp: 0.008, tilt: 5 },
      { sprite: 'orb', colors: ['#ffe9a0', '#baffc9'], n: 14, size: [14, 26], y: [0.5, 0.95], motion: 'wander', dur: 12000, even: false },
      { sprite: 'bird', colors: ['#3a1f5a'], n: 3, size: [16, 24], y: [0.15, 0.4], motion: 'drift', dur: 26000, dir: 1, flap: 13, bob: 0.03 },
      { sprite: 'star', colors: ['#ffffff', '#ffe9b8'], n: 8, size: [8, 14], y: [0.02, 0.38], motion: 'twinkle', dur: 2800, even: false },
    ],
  },
  {
    id: 'kinder_day',
    name: 'Kindergarten Day',
    dark: false,
    paper: '#9ad8ff',
    bgFn: painted.kinderDay,
    // prettier-ignore
    layers: [
      { sprite: 'sunface', colors: ['#ffd43b'], at: [[0.84, 0.1, 120]], motion: 'bob', dur: 3200, amp: 0.008, tilt: 4 },
      { sprite: 'cumulus', colors: ['#ffffff'], accents: ['#d6ecf8'], n: 3, size: [140, 210], y: [0.05, 0.3], motion: 'drift', dur: 80000, dir: 1, over: 0.5, alpha: 0.9 },
      { sprite: 'dash', colors: ['#ffffff'], n: 7, size: [50, 70], y: [0.93, 0.93], motion: 'drift', dur: 2600, bob: 0.002, dir: -1, over: 0.2 },
      { sprite: 'bus', at: [[0.5, 0.87, 190]], motion: 'drift', dur: 15000, bob: 0.004, waves: 18, dir: 1, over: 0.3 },
      { sprite: 'juno', at: [[0.16, 0.74, 110]], motion: 'bob', dur: 1800, amp: 0.018, tilt: 4 },
      { sprite: 'balloon', colors: ['#ff5d8f', '#ffd84d', '#4cc9f0', '#7dffa0'], n: 5, size: [36, 50], motion: 'rise', dur: 15000, sway: 0.04, from: 1.1, dist: 1.3 },
      { sprite: 'confetti', colors: ['#ff5d8f', '#ffd84d', '#4cc9f0', '#7dffa0'], n: 10, size: [10, 16], motion: 'fall', dur: 9000, sway: 0.04, spin: 1.2, from: -0.1, dist: 1.2 },
    ],
  },
  {
    id: 'snack_sky',
    name: 'Snack Sky',
    dark: false,
    paper: '#9fd8ff',
    bgFn: painted.snackSky,
    // prettier-ignore
    layers: [
      { sprite: 'snackBox', n: 9, size: [34, 50], motion: 'fall', dur: 8000, sway: 0.04, tilt: 16 },
      { sprite: 'star', colors: ['#fff3a0', '#ffffff', '#ffb3ec'], n: 10, size: [14, 24], y: [0.03, 0.85], motion: 'twinkle', dur: 2600, even: false },
      { sprite: 'juno', at: [[0.2, 0.9, 160]], motion: 'bob', dur: 1900, amp: 0.012, tilt: 4 },
      { sprite: 'biscuit', at: [[0.82, 0.92, 120]], motion: 'bob', dur: 2200, amp: 0.01, tilt: 4 },
      { sprite: 'cumulus', colors: ['#ffffff'], accents: ['#f3d9ec'], n: 2, size: [150, 220], y: [0.1, 0.5], motion: 'drift', dur: 90000, dir: 1, over: 0.4, bob: 0.005, alpha: 0.9 },
      { sprite: 'heart', colors: ['#ff6b8a', '#ffffff'], n: 5, size: [16, 26], motion: 'rise', dur: 12000, sway: 0.05 },
    ],
  },
  {
    id: 'crayon_world',
    name: 'Crayon World',
    dark: false,
    paper: '#fff6dc',
    bgFn: painted.crayonWorld,
    // prettier-ignore
    layers: [
      { sprite: 'rays', colors: ['#ffb703'], at: [[0.82, 0.114, 300]], motion: 'spin', dur: 40000, dir: 1, alpha: 0.5 },
      { sprite: 'toonCloud', colors: ['#ffffff'], accents: ['#5aa9e6'], n: 3, size: [100, 150], y: [0.06, 0.3], motion: 'drift', dur: 70000, dir: 1, over: 0.3, bob: 0.005 },
      { sprite: 'juno', at: [[0.5, 0.88, 120]], motion: 'drift', dur: 26000, dir: 1, over: 0.25, bob: 0.006, waves: 30, tilt: 3 },
      { sprite: 'biscuit', at: [[0.5, 0.9, 80]], motion: 'drift', dur: 24000, dir: 1, over: 0.25, bob: 0.006, waves: 34, tilt: 3, face: true },
      { sprite: 'bird', colors: ['#5a6a8a'], n: 3, size: [18, 26], y: [0.12, 0.34], motion: 'drift', dur: 22000, dir: 1, flap: 12, bob: 0.03 },
      { sprite: 'heart', colors: ['#ff5d8f', '#ffb703'], n: 5, size: [18, 28], motion: 'rise', dur: 11000, sway: 0.05 },
    ],
  },
  {
    id: 'sunset_stroll',
    name: 'Sunset Stroll',
    dark: false,
    paper: '#ff9a6a',
    bgFn: painted.sunsetStroll,
    // prettier-ignore
    layers: [
      { sprite: 'cumulus', colors: ['#ffd9c0'], accents: ['#ee9a94'], n: 3, size: [150, 230], y: [0.08, 0.4], motion: 'drift', dur: 100000, dir: 1, over: 0.4, bob: 0.004, alpha: 0.9 },
      { sprite: 'bird', colors: ['#5a1f3a'], n: 5, size: [16, 24], y: [0.1, 0.42], motion: 'drift', dur: 26000, dir: 1, flap: 13, bob: 0.03 },
      { sprite: 'juno', at: [[0.5, 0.875, 104]], motion: 'drift', dur: 36000, dir: 1, over: 0.25, bob: 0.004, waves: 40, tilt: 3, jit: 0 },
      { sprite: 'biscuit', at: [[0.5, 0.89, 70]], motion: 'drift', dur: 36000, dir: 1, over: 0.25, bob: 0.005, waves: 48, tilt: 3, face: true },
      { sprite: 'petal', colors: ['#ffb0b8', '#ffd0c0', '#ff8f9a'], n: 12, size: [12, 20], motion: 'fall', dur: 9000, sway: 0.08, slant: 0.15, spin: 1.2, rot: 90 },
      { sprite: 'glow', colors: ['#fff0c0', '#ffd9a0'], n: 8, size: [10, 20], y: [0.1, 0.7], motion: 'twinkle', dur: 2600, even: false },
    ],
  },
  {
    id: 'chakra_storm',
    name: 'Chakra Storm',
    dark: true,
    paper: '#08122a',
    bgFn: painted.chakraStorm,
    // prettier-ignore
    layers: [
      { sprite: 'windOrb', at: [[0.5, 0.46, 330]], motion: 'spin', dur: 3800, dir: 1 },
      { sprite: 'windOrb', n: 4, size: [56, 90], motion: 'orbit', dur: 9000, dir: 1, cx: 0.5, cy: 0.46, rx: 0.42, ry: 0.16 },
      { sprite: 'ring', colors: ['#9fe0ff'], at: [[0.5, 0.46, 300]], motion: 'ring', dur: 2600, grow: 1.3, alpha: 0.7 },
      { sprite: 'tavi', at: [[0.5, 0.84, 170]], motion: 'bob', dur: 3000, amp: 0.008, tilt: 3 },
      { sprite: 'sparkle', colors: ['#ffffff', '#9fe0ff'], n: 14, size: [10, 20], motion: 'rise', dur: 6000, from: 1, dist: 0.9, sway: 0.05, fadeOut: 0.4 },
    ],
  },
  {
    id: 'ramen_night',
    name: 'Ramen Night',
    dark: true,
    paper: '#1a1038',
    bgFn: painted.ramenNight,
    // prettier-ignore
    layers: [
      { sprite: 'chochin', colors: ['#ff6a4d', '#ffb35a'], at: [[0.1, 0.14, 78], [0.9, 0.14, 78], [0.3, 0.1, 58], [0.7, 0.1, 58]], motion: 'bob', dur: 3400, amp: 0.003, tilt: 5 },
      { sprite: 'ramen', at: [[0.5, 0.84, 250]], motion: 'bob', dur: 3200, amp: 0.004, tilt: 1.5 },
      { sprite: 'steam', colors: ['#ffffff'], n: 6, size: [50, 80], x: [0.38, 0.62], motion: 'rise', dur: 5000, from: 0.76, dist: 0.26, sway: 0.02, fadeIn: 0.25, fadeOut: 0.5, alpha: 0.5 },
      { sprite: 'tavi', at: [[0.16, 0.82, 170]], motion: 'bob', dur: 2400, amp: 0.006, tilt: 3 },
      { sprite: 'fishcake', colors: ['#ff7aa8'], n: 4, size: [30, 44], y: [0.3, 0.55], motion: 'drift', dur: 18000, dir: 1, bob: 0.03, waves: 3, tilt: 200 },
      { sprite: 'glow', colors: ['#ffcf7a', '#ffb347'], n: 10, size: [10, 22], y: [0.1, 0.9], motion: 'twinkle', dur: 2600, even: false },
    ],
  },
  {
    id: 'scarlet_moon',
    name: 'Scarlet Moon',
    dark: true,
    paper: '#1a0508',
    bgFn: painted.scarletMoon,
    // prettier-ignore
    layers: [
      { sprite: 'glow', colors: ['#ff3a48'], at: [[0.5, 0.39, 520]], motion: 'pulse', dur: 3600, amp: 0.08, alpha: 0.35 },
      { sprite: 'cratered', colors: ['#e0303c'], accents: ['#4a0810'], at: [[0.5, 0.39, 330]], motion: 'spin', dur: 22000, dir: 1 },
      { sprite: 'softcloud', colors: ['#2a0a10', '#5a1420'], n: 3, size: [260, 380], y: [0.1, 0.7], motion: 'drift', dur: 70000, dir: 1, over: 0.5, bob: 0.005, alpha: 0.8 },
      { sprite: 'bird', colors: ['#0c0204'], n: 5, size: [22, 36], y: [0.1, 0.6], motion: 'drift', dur: 20000, dir: 1, flap: 12, bob: 0.04 },
      { sprite: 'leaf', colors: ['#8a1420', '#c81f2c'], n: 10, size: [16, 28], motion: 'fall', dur: 8000, sway: 0.07, slant: 0.2, spin: 1.2, rot: 90 },
      { sprite: 'sparkle', colors: ['#ffb0b0', '#ffffff'], n: 8, size: [8, 14], y: [0.05, 0.6], motion: 'twinkle', dur: 2600, even: false },
    ],
  },
  {
    id: 'toad_pond',
    name: 'Toad Pond',
    dark: true,
    paper: '#0a2a3a',
    bgFn: painted.toadPond,
    // prettier-ignore
    layers: [
      { sprite: 'toad', at: [[0.3, 0.68, 250]], motion: 'bob', dur: 3800, amp: 0.004, tilt: 2 },
      { sprite: 'toad', at: [[0.82, 0.6, 130]], motion: 'bob', dur: 3200, amp: 0.004, tilt: 3 },
      { sprite: 'ring', colors: ['#9fe0ea'], at: [[0.55, 0.62, 80], [0.15, 0.74, 70], [0.78, 0.85, 90]], motion: 'ring', dur: 3800, grow: 1.2, alpha: 0.5 },
      { sprite: 'orb', colors: ['#eaff9a', '#baffc9'], n: 14, size: [14, 26], y: [0.3, 0.9], motion: 'wander', dur: 12000, even: false },
      { sprite: 'bubble', colors: ['#bfefff'], n: 4, size: [18, 30], motion: 'rise', dur: 7000, from: 0.95, dist: 0.5, sway: 0.02, tilt: 0, fadeOut: 0.3, alpha: 0.8 },
      { sprite: 'softcloud', colors: ['#8fb8d0'], n: 2, size: [240, 340], y: [0.1, 0.3], motion: 'drift', dur: 90000, dir: 1, over: 0.5, bob: 0.004, alpha: 0.4 },
    ],
  },
  {
    id: 'nine_flames',
    name: 'Nine Flames',
    dark: true,
    paper: '#4a0808',
    bgFn: painted.nineFlames,
    // prettier-ignore
    layers: [
      { sprite: 'rays', colors: ['#ffb347'], at: [[0.5, 0.42, 900]], motion: 'spin', dur: 50000, alpha: 0.28, dir: 1 },
      { sprite: 'foxFan', colors: ['#ffc247'], accents: ['#b8300f'], at: [[0.5, 0.3, 380]], motion: 'sway', dur: 6000, amp: 2.5, breathe: 0.1 },
      { sprite: 'glow', colors: ['#ffb347'], at: [[0.5, 0.45, 420]], motion: 'pulse', dur: 3000, amp: 0.18, alpha: 0.6 },
      { sprite: 'foxFace', at: [[0.5, 0.45, 250]], motion: 'pulse', dur: 3000, amp: 0.05 },
      { sprite: 'ember', colors: ['#ff7a1a', '#ffb347', '#e0301a'], n: 20, size: [10, 20], motion: 'rise', dur: 6500, from: 1.05, dist: 1.2, sway: 0.08, fadeOut: 0.4 },
      { sprite: 'sparkle', colors: ['#ffe14d', '#ffffff'], n: 8, size: [8, 14], motion: 'twinkle', dur: 2400, y: [0.02, 0.3], even: false },
    ],
  },
];
