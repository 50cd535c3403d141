import { noteScene } from '../../src/art/notes/catalogue';
import { idleAt } from '../../src/art/notes/idle';
import { normKf, poseAt } from '../../src/art/notes/motion';

let ids = 0;

/** Inside another picture, with ids that no neighbour has. */
export function placed(svg: string, x: number, y: number, width: number, height: number): string {
  const own = `p${ids++}_`;
  return svg
    .replace('<svg ', `<svg x="${x}" y="${y}" width="${width}" height="${height}" `)
    .replace(/id="/g, `id="${own}`)
    .replace(/url\(#/g, `url(#${own}`);
}

/** A scene at a moment of its play, its endless motions at their start. */
export function frame(id: string, t: number): string {
  const scene = noteScene(id)!;
  const pieces = scene.sprites.map(({ xml, size, kf, idle = {} }) => {
    const [, x, y, scale, turn, opacity, scaleY] = poseAt(normKf(kf), t);
    const more = idleAt(idle, 0);
    const side = size * 1.2;
    const outer = `translate(${x} ${y}) rotate(${turn}) scale(${scale} ${scale * scaleY})`;
    const inner = `translate(${more.x} ${more.y}) rotate(${more.turn}) scale(${more.scale} ${more.scale * more.scaleY})`;
    return `<g opacity="${opacity * more.opacity}" transform="${outer} ${inner}">${placed(xml, -side / 2, -side / 2, side, side)}</g>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 180">${placed(scene.bg, 0, 0, 300, 180)}${pieces.join('')}</svg>`;
}
