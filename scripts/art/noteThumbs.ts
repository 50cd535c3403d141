// The small round pictures by which a note's scene is picked:
//   npx tsx scripts/art/noteThumbs.ts
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { Resvg } from '@resvg/resvg-js';
import sharp from 'sharp';
import { NOTE_SCENES, noteScene } from '../../src/art/notes/catalogue';
import { normKf, poseAt } from '../../src/art/notes/motion';
import { frame } from './frame';

const FOLDER = path.join(__dirname, '../../assets/note-themes');
/** Three pixels for each point of the picker. */
const SIDE = 102;
const SCALE = 2;
/** Of the card, around its largest figure. */
const VIEW = 132;

/** Where and when a scene looks best, if that isn't at its largest figure in the end. */
const CHOSEN: Record<string, readonly [x: number, y: number, t: number]> = {
  shadow_clones: [62, 120, 0.3],
  prop_copter: [222, 90, 1],
  snack_attack: [232, 110, 1],
  magic_door: [226, 96, 0.68],
  fetch_buddy: [178, 130, 1],
  star_storm: [232, 108, 0.6],
  time_warp: [200, 90, 0.5],
  crayon_time: [66, 66, 1],
  red_eye: [200, 70, 1],
  moon_flight: [210, 80, 1],
  puddle_jump: [110, 100, 0.3],
  fox_fury: [206, 106, 1],
  rainy_rainbow: [206, 92, 1],
  log_swap: [92, 110, 1],
  camp_out: [190, 124, 1],
  fire_breath: [92, 110, 0.55],
  bell_chime: [216, 84, 1],
};

/** Where the largest figure that is a picture of its own stands when the play is over. */
function middle(id: string): readonly [number, number] {
  const shown = noteScene(id)!
    .sprites.map(({ size, kf }) => ({ size, pose: poseAt(normKf(kf), 1) }))
    .filter(
      ({ size, pose: [, x, y, scale, , opacity] }) =>
        size < 116 && scale > 0.5 && opacity === 1 && x > 0 && x < 300 && y > 0,
    )
    .sort((a, b) => b.size - a.size)[0];
  return shown ? [shown.pose[1], shown.pose[2]] : [150, 90];
}

function inside(value: number, length: number): number {
  return Math.round(SCALE * Math.min(length - VIEW, Math.max(0, value - VIEW / 2)));
}

async function main(): Promise<void> {
  mkdirSync(FOLDER, { recursive: true });
  for (const { id } of NOTE_SCENES) {
    const [x, y, t] = CHOSEN[id] ?? [...middle(id), 1];
    const card = new Resvg(frame(id, t), { fitTo: { mode: 'width', value: 300 * SCALE } }).render().asPng();
    await sharp(card)
      .extract({ left: inside(x, 300), top: inside(y, 180), width: VIEW * SCALE, height: VIEW * SCALE })
      .resize(SIDE, SIDE)
      .jpeg({ quality: 86 })
      .toFile(path.join(FOLDER, `${id}.jpg`));
  }
}

void main();
