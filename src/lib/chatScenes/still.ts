import { r1 } from '#/art/kit';
import { chatScene } from './build';
import { CANVAS_HEIGHT, CANVAS_WIDTH } from './canvas';
import { motionAt } from './motion';

/** The moment that still pictures of a scene show. */
export const STILL_MOMENT = 0.37;
const FAINT = 0.02;

/** One moment of a scene as a single picture; null when the id names no scene. */
export function sceneStillXml(id: string, t = STILL_MOMENT): string | null {
  const scene = chatScene(id);
  if (!scene) return null;
  const pieces = scene.pieces.map((piece, index) => {
    const pose = motionAt(scene.layers[piece.layer]!, piece, (t + piece.ph) % 1);
    if (pose.o <= FAINT) return '';
    const side = (piece.size / 40) * pose.s;
    const place = `translate(${r1(pose.x * CANVAS_WIDTH)} ${r1(pose.y * CANVAS_HEIGHT)}) rotate(${r1(pose.r)})`;
    const scale = `scale(${decimals(side * pose.sx, 4)} ${decimals(side * pose.sy, 4)})`;
    const body = ownIds(bodyOf(piece.xml), index);
    return `<g opacity="${decimals(pose.o, 3)}" transform="${place} ${scale}">${body}</g>`;
  });
  const size = `width="${CANVAS_WIDTH}" height="${CANVAS_HEIGHT}" viewBox="0 0 ${CANVAS_WIDTH} ${CANVAS_HEIGHT}"`;
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${bodyOf(scene.bg)}${pieces.join('')}</svg>`;
}

/** All pieces share one document here, and each has its own gradient. */
function ownIds(body: string, index: number): string {
  return body.replaceAll('id="g"', `id="g${index}"`).replaceAll('url(#g)', `url(#g${index})`);
}

function bodyOf(xml: string): string {
  return xml.slice(xml.indexOf('>') + 1, xml.lastIndexOf('</svg>'));
}

function decimals(value: number, count: number): number {
  return Number(value.toFixed(count));
}
