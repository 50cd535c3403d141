/** Outlines, nose and whiskers. */
export const INK = '#111114';

const accessories = {
  none: () => '',
  bowPink: () => Bow({ color: '#ff5c7a', x: 24, y: 18 }),
  bowWhite: () => Bow({ color: '#fff', x: 26, y: 16 }),
  bowRed: () => Bow({ color: '#e8455f', x: 70, y: 16 }),
  beanieGreen: () => Beanie({ color: '#4a7c59' }),
  beanieNavy: () => Beanie({ color: '#3a4a7c' }),
  sunglasses: () => Sunglasses(),
  sparkleWhite: () => Sparkle({ color: '#fff', x: 22, y: 40, size: 9 }),
  sparkleGold: () => Sparkle({ color: '#FFD166', x: 72, y: 38, size: 9 }),
  flower: () => Flower({ color: '#ff8fae', x: 24, y: 20 }),
  headphones: () => Headphones({ color: '#ff8a3d' }),
  collar: () => Collar({ color: '#FFD166' }),
  star: () => StarPatch({ color: '#fff', x: 66, y: 30 }),
};

export type AccessoryName = keyof typeof accessories;

const byName = new Map<string, () => string>(Object.entries(accessories));

/** What a cat wears, as SVG text; nothing for a name that isn't known. */
export function drawAccessory(name: string): string {
  return byName.get(name)?.() ?? '';
}

function Bow({ color = '#ff5c7a', x = 24, y = 18 }) {
  return (
    `<g transform="translate(${x} ${y}) rotate(-14)" fill="${color}" stroke="${INK}">` +
    '<path d="M0 0-11-7V7ZM0 0 11-7V7Z" stroke-width="2.4" stroke-linejoin="round"/>' +
    '<circle cx="0" cy="0" r="3.6" stroke-width="2.2"/></g>'
  );
}

function Beanie({ color = '#4a7c59' }) {
  return (
    `<g fill="${color}" stroke="${INK}" stroke-linejoin="round">` +
    '<path d="M18 20Q50-14 82 20L82 34H18Z" stroke-width="5"/>' +
    '<path d="M18 22H82M18 30H82" stroke-width="2" opacity="0.35"/>' +
    '<circle cx="50" cy="-10" r="6" stroke-width="3"/></g>'
  );
}

function Sunglasses() {
  return (
    `<g fill="#1b1b1f" stroke="${INK}" stroke-width="3">` +
    '<circle cx="37" cy="48" r="13"/><circle cx="63" cy="48" r="13"/></g>' +
    '<path d="M32 44Q37 40 42 44M58 44Q63 40 68 44" fill="none" stroke="#fff" stroke-width="2" opacity="0.6"/>'
  );
}

function Sparkle({ x = 22, y = 40, size = 9, color = '#fff' }) {
  const corner = 0.28 * size;
  const points = [
    0,
    -size,
    corner,
    -corner,
    size,
    0,
    corner,
    corner,
    0,
    size,
    -corner,
    corner,
    -size,
    0,
    -corner,
    -corner,
  ];
  return (
    `<polygon points="${points.join(' ')}" transform="translate(${x} ${y})" fill="${color}" ` +
    `stroke="${INK}" stroke-width="1.6" stroke-linejoin="round"/>`
  );
}

function Flower({ x = 24, y = 20, color = '#ff8fae' }) {
  const petals = [0, 72, 144, 216, 288].map(
    (turn) => `<ellipse cx="0" cy="-6" rx="4" ry="6" transform="rotate(${turn})"/>`,
  );
  return (
    `<g transform="translate(${x} ${y})" fill="${color}" stroke="${INK}" stroke-width="1.6">${petals.join('')}` +
    '<circle cx="0" cy="0" r="3.6" fill="#FFD166"/></g>'
  );
}

function Headphones({ color = '#ff8a3d' }) {
  return (
    `<path d="M14 44Q14 4 50 4Q86 4 86 44" fill="none" stroke="${color}" stroke-width="7" stroke-linecap="round"/>` +
    `<g fill="${color}" stroke="${INK}" stroke-width="3">` +
    '<ellipse cx="14" cy="52" rx="8" ry="12"/><ellipse cx="86" cy="52" rx="8" ry="12"/></g>'
  );
}

function Collar({ color = '#FFD166' }) {
  return (
    `<path d="M28 82Q50 92 72 82" fill="none" stroke="${color}" stroke-width="7" stroke-linecap="round"/>` +
    `<circle cx="50" cy="90" r="4.4" fill="#e8c34a" stroke="${INK}" stroke-width="2"/>`
  );
}

function StarPatch({ x = 66, y = 30, color = '#fff' }) {
  const points = Array.from({ length: 10 }, (_, corner) => {
    const angle = ((corner * 36 - 90) * Math.PI) / 180;
    const radius = corner % 2 === 0 ? 7 : 3;
    return `${(x + radius * Math.cos(angle)).toFixed(2)},${(y + radius * Math.sin(angle)).toFixed(2)}`;
  });
  return `<polygon points="${points.join(' ')}" fill="${color}" stroke="${INK}" stroke-width="1.4" stroke-linejoin="round"/>`;
}
