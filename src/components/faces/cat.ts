import { drawAccessory, INK } from './accessories';
import type { FacePreset } from './presets';

const LEFT_EARS = {
  sharp: '20,32 10,6 38,22',
  notch: '18,34 12,4 36,22 40,30 36,16 44,24',
};

/** A face's own height, and how far the bobble of a hat reaches above it. */
export const FACE_HEIGHT = 128;
export const BOBBLE = 4;

/** A whole face as an SVG document, back to front. */
export function Cat(face: FacePreset): string {
  const { fur } = face;
  const ear = `<polygon points="${LEFT_EARS[face.earTip]}"/>`;
  const whiskers = '<path d="M14 52 28 50M14 58 28 56"/>';
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-4 ${-14 - BOBBLE} 108 ${FACE_HEIGHT + BOBBLE}">` +
    `<circle cx="50" cy="56" r="50" fill="${face.bg}"/>` +
    `<g fill="${fur}" stroke="${INK}" stroke-width="5" stroke-linejoin="round">` +
    '<path d="M14 100Q14 74 30 68H70Q86 74 86 100Z"/></g>' +
    mirrored(
      face.tail === 'right',
      `<path d="M18 96Q0 88 6 70" fill="none" stroke="${fur}" stroke-width="9" stroke-linecap="round"/>`,
    ) +
    `<g fill="${fur}" stroke="${INK}" stroke-width="5" stroke-linejoin="round">${ear}${mirrored(true, ear)}` +
    '<circle cx="50" cy="46" r="34"/></g>' +
    Pattern(face) +
    Eyes(face) +
    `<circle cx="50" cy="56" r="1.8" fill="${INK}"/>` +
    Mouth(face) +
    `<g stroke="${INK}" stroke-width="1.8" stroke-linecap="round" opacity="0.7">${whiskers}${mirrored(true, whiskers)}</g>` +
    (face.blush
      ? '<g fill="#ff8a9e" opacity="0.5"><ellipse cx="28" cy="58" rx="5.6" ry="3.4"/>' +
        '<ellipse cx="72" cy="58" rx="5.6" ry="3.4"/></g>'
      : '') +
    drawAccessory(face.accessory) +
    '</svg>'
  );
}

/** The other side of the face. */
function mirrored(turned: boolean, drawing: string): string {
  return turned ? `<g transform="translate(100 0) scale(-1 1)">${drawing}</g>` : drawing;
}

function Pattern({ pattern, shade }: FacePreset): string {
  if (pattern === 'tabby') {
    return (
      `<path d="M30 20 26 6M40 16 38 2M60 16 62 2M70 20 74 6M20 44 10 40M22 56 11 55M78 44 90 40M78 56 89 55" ` +
      `stroke="${shade}" stroke-width="4" stroke-linecap="round" opacity="0.8"/>`
    );
  }
  if (pattern === 'patches') {
    return (
      `<path d="M18 30Q10 45 22 52Q28 40 18 30ZM78 62Q90 58 84 74Q70 74 78 62ZM55 18Q66 14 62 26Q52 26 55 18Z" ` +
      `fill="${shade}" opacity="0.85"/>`
    );
  }
  if (pattern === 'spots') {
    const spots = [
      [24, 40, 4.4],
      [76, 40, 4.4],
      [30, 60, 3.4],
      [70, 60, 3.4],
      [50, 24, 3.4],
    ].map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}"/>`);
    return `<g fill="${shade}" opacity="0.85">${spots.join('')}</g>`;
  }
  return '';
}

function Eyes({ eyes, eyeColor = INK, iris = '#8fd694' }: FacePreset): string {
  const shut = (d: string) =>
    `<path d="${d}" fill="none" stroke="${eyeColor}" stroke-width="3.2" stroke-linecap="round"/>`;
  switch (eyes) {
    case 'glow':
      return (
        both(
          (x) =>
            `<ellipse cx="${x}" cy="50" rx="7.6" ry="9" fill="${iris}" stroke="${eyeColor}" stroke-width="1.6"/>`,
        ) +
        both((x) => `<ellipse cx="${x}" cy="51" rx="3.2" ry="5.6" fill="${eyeColor}"/>`) +
        both((x) => `<circle cx="${x - 2}" cy="47.4" r="1.4" fill="#fff"/>`)
      );
    case 'wide':
      return (
        both(
          (x) => `<circle cx="${x}" cy="50" r="9.2" fill="#fff" stroke="${eyeColor}" stroke-width="2.6"/>`,
        ) + both((x) => `<circle cx="${x}" cy="51.5" r="4.2" fill="${eyeColor}"/>`)
      );
    case 'sleepy':
      return shut('M32 50Q39 54 46 50M54 50Q61 54 68 50');
    case 'wink':
      return (
        `${shut('M32 50Q39 45 46 50')}<circle cx="61" cy="50" r="7.4" fill="#fff" stroke="${eyeColor}" stroke-width="2.4"/>` +
        `<circle cx="61" cy="51" r="3.6" fill="${eyeColor}"/>`
      );
    default:
      return (
        both((x) => `<circle cx="${x}" cy="50" r="6.6" fill="${eyeColor}"/>`) +
        both((x) => `<circle cx="${x - 2}" cy="48" r="2.2" fill="#fff"/>`)
      );
  }
}

function both(eye: (x: number) => string): string {
  return eye(39) + eye(61);
}

const MOUTHS = {
  w: ['M44 62 47 66 50 62 53 66 56 62', 2.6],
  smirk: ['M44 62Q52 67 58 60', 2.6],
  smile: ['M42 62Q50 69 58 62', 2.8],
  neutral: ['M50 60V65', 2.6],
} as const;

function Mouth({ mouth }: FacePreset): string {
  const [d, width] = MOUTHS[mouth];
  return `<path d="${d}" fill="none" stroke="${INK}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
}
