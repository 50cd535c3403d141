import { warmSvg } from '#/platform/picture';
import { chatScene } from './build';

const PAUSE_MS = 30;

/** Makes a scene's pictures ready ahead of time, one after another, so that nothing else waits for them. */
export function warmScene(id: string | null | undefined): void {
  const scene = chatScene(id);
  if (!scene) return;
  warmSvg(scene.bg);
  const sprites = new Set(scene.pieces.map(({ xml }) => xml)).values();
  const warmNext = () => {
    const { value, done } = sprites.next();
    if (done) return;
    warmSvg(value);
    setTimeout(warmNext, PAUSE_MS);
  };
  setTimeout(warmNext, 0);
}
