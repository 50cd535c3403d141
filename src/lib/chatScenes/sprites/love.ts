/*
 * Paints hearts and what carries them, all from the one heartPath outline at different sizes.
 * Colours come from the caller, while highlights and wings are white. Wings are drawn before the
 * heart so that it covers their roots.
 */
import { at, box, defs, disc, mirrored, path, radial, type SpritePainter, stroke, text } from '#/art/svg';
import { heartPath } from '../canvas';

export const love = {
  heart: (c1) => at(0, 0, { sx: 1.45 }, path(heartPath, c1)),
  heartGlow: (c1) =>
    defs(radial('g', [[0, c1, 0.55], [1, c1, 0]])) + // prettier-ignore
    disc(0, 0, 20, 'url(#g)') +
    at(0, 0, { sx: 1.05 }, path(heartPath, c1)) +
    stroke('M-9.4-4.2C-9.4-6.8-7.8-8.4-5.6-8.4', '#fff', 1.4, { op: 0.7 }),
  wingHeart: (c1) =>
    mirrored(
      path(
        'M5-3.4C7.4-9.4 12.4-12.8 18-12.4C18.6-9.6 17.6-7.4 15.8-6.2C16-3.8 14.6-2 12.4-1.6C11.8.8 9.2 2.4 5 2.2Z',
        {
          fill: '#fff',
          op: 0.95,
        },
      ),
    ) + at(0, 0, { sx: 0.85 }, path(heartPath, c1)),
  envelope: (c1, c2) =>
    box(-15, -10, 30, 20, c1, 2.5) +
    path('M-14-8.6L0 2.4L14-8.6M-14 8.8L-5-.8M14 8.8L5-.8', {
      line: '#000',
      w: 1.4,
      lineOp: 0.18,
      round: true,
    }) +
    at(0, 1, { sx: 0.42 }, path(heartPath, c2)),
  candy: (c1, c2, label) => {
    // Labels of more than 5 characters get smaller type, 5.4 instead of 7.2, and a slightly higher
    // baseline, so that they fit the heart.
    const long = label.length > 5;
    return (
      at(0, 0, { sx: 1.55 }, path(heartPath, c1)) +
      at(0, 0, { sx: 1.3 }, path(heartPath, { line: '#fff', w: 0.9, lineOp: 0.55 })) +
      text(0, long ? 1.5 : 2.4, label, c2, { size: long ? 5.4 : 7.2 })
    );
  },
} satisfies Record<string, SpritePainter>;
