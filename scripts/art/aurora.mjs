// Draws the soft blob behind the voice reel. Only its transparency counts: the app gives it its colours.
import sharp from 'sharp';

const EDGE = 256;
const OUT = new URL('../../assets/aurora-blob.png', import.meta.url).pathname;

const pixels = new Uint8Array(EDGE * EDGE * 4).fill(255);
for (let y = 0; y < EDGE; y += 1) {
  for (let x = 0; x < EDGE; x += 1) {
    const across = ((x + 0.5) / EDGE) * 2 - 1;
    const down = ((y + 0.5) / EDGE) * 2 - 1;
    pixels[(y * EDGE + x) * 4 + 3] = Math.round(255 * density(across, down));
  }
}
await sharp(pixels, { raw: { width: EDGE, height: EDGE, channels: 4 } })
  .png({ compressionLevel: 9 })
  .toFile(OUT);

/** From the middle (1) to the edge (0). A slight swell on three sides shows when the blob turns. */
function density(across, down) {
  const turn = Math.atan2(down, across);
  const reach = 0.9 + 0.07 * Math.sin(3 * turn + 0.6) + 0.03 * Math.sin(5 * turn);
  const away = Math.min(1, Math.hypot(across, down) / reach);
  return 0.5 * (1 + Math.cos(Math.PI * away)) * (1 - 0.25 * away);
}
