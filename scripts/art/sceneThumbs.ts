// The small pictures by which a chat's scene is picked, and those that stand in for it while its chat slides in:
//   npx tsx scripts/art/sceneThumbs.ts
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { Resvg } from '@resvg/resvg-js';
import sharp from 'sharp';
import { chatScene } from '../../src/lib/chatScenes/build';
import { SCENES } from '../../src/lib/chatScenes/catalogue';
import { sceneStillXml } from '../../src/lib/chatScenes/still';

const FOLDER = path.join(__dirname, '../../assets/chat-themes');
const GROUNDS = path.join(__dirname, '../../src/lib/chatScenes/groundFile.ts');
/** In points: so few that all scenes together take less than one photo. */
const GROUND = { width: 39, height: 84 };
/** Without it the points would show as squares once they are as large as a screen, and so would a lower quality. */
const GROUND_BLUR = 26;
const GROUND_QUALITY = 95;
const WIDTH = 300;
const HEIGHT = 480;
/** Of the whole scene, 390 wide. */
const TALL = 624;

/** How far from its top a scene is cut, and at which moment, if it doesn't look best at the foot. */
const CHOSEN: Record<string, readonly [top: number, t?: number]> = {
  toon_sky_hop: [30],
  time_tunnel: [110],
  kinder_day: [150],
  scarlet_moon: [80],
  toad_pond: [150],
  nine_flames: [60],
  comet_night: [150],
  torii_moon: [130],
  neon_rain: [110],
  matsuri: [0],
  toon_hills: [50],
  candy_land: [140],
  milky_way: [130],
  love_moon: [100],
  ninja_village: [150],
  spirit_forest: [60],
  magic_girl: [70],
  hanabi_night: [70],
  crayon_doodle: [60],
  gadget_sky: [70],
  dino_island: [60],
  rainbow_sunny: [60],
  golden_savanna: [180],
  sleepy_kitty: [70],
  spooky: [140],
  thunderstorm: [60, 0.455],
  love_birds: [150],
};

async function main(): Promise<void> {
  await drawThumbs();
  await drawGrounds();
}

async function drawThumbs(): Promise<void> {
  mkdirSync(FOLDER, { recursive: true });
  for (const { id } of SCENES.filter(({ legacy }) => !legacy)) {
    const [top, t] = CHOSEN[id] ?? [220];
    const scene = new Resvg(sceneStillXml(id, t)!, { fitTo: { mode: 'width', value: 2 * WIDTH } }).render();
    const pixels = (value: number) => Math.round((value * 2 * WIDTH) / 390);
    await sharp(scene.asPng())
      .extract({ left: 0, top: pixels(top), width: 2 * WIDTH, height: pixels(TALL) })
      .resize(WIDTH, HEIGHT, { fit: 'cover' })
      .jpeg({ quality: 80 })
      .toFile(path.join(FOLDER, `${id}.jpg`));
  }
}

async function drawGrounds(): Promise<void> {
  const lines = ['// Made by scripts/art/sceneThumbs.ts.', 'export const GROUNDS = {'];
  for (const { id } of SCENES) {
    const picture = new Resvg(chatScene(id)!.bg, { fitTo: { mode: 'width', value: 390 } }).render();
    const soft = await sharp(picture.asPng()).blur(GROUND_BLUR).png().toBuffer();
    const small = await sharp(soft)
      .resize({ ...GROUND, fit: 'fill' })
      .webp({ quality: GROUND_QUALITY, smartSubsample: true, effort: 6 })
      .toBuffer();
    lines.push(`  ${id}:`, `    '${small.toString('base64')}',`);
  }
  writeFileSync(GROUNDS, `${lines.join('\n')}\n};\n`);
}

void main();
