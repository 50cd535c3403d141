import { expect, test } from 'vitest';
import { noteScene } from '#/art/notes/catalogue';
import { idlePose, idleTable, playTable, sideOf } from './pieceTable';

test('a sprite keeps its place and its size on a narrower card', () => {
  const bus = noteScene('bus_ride')!.sprites[7]!;
  const k = 252 / 300;
  expect(sideOf(bus, k)).toBeCloseTo(100.8, 5);
  const { x, y, offsets } = playTable(bus, k);
  expect(offsets).toEqual([0, 0.3, 0.36, 0.42, 1]);
  expect(Number((x as number[]).at(-1)) + 50.4).toBeCloseTo(68.88, 5);
  expect(Number((y as number[]).at(-1)) + 50.4).toBeCloseTo(104.16, 5);
});

test('what only drifts stands where its loop begins when nothing moves', () => {
  expect(idlePose({ drift: 200 }, 1)).toMatchObject({ y: 0, opacity: 0 });
  expect(idlePose({ drift: 210, phase: 0.37 }, 1).y).toBeCloseTo(77.7, 5);
  expect(idlePose({ slide: 420, phase: 0.1 }, 1)).toMatchObject({ x: expect.closeTo(168, 5), opacity: 1 });
  expect(idlePose({ sway: 10 }, 0.5)).toMatchObject({ x: 2, rotation: 0 });
  expect(idlePose({ pulse: 0.2, phase: 0.25 }, 1)).toMatchObject({ scale: 1.2 });
  expect(idlePose({ bob: 2 }, 1)).not.toHaveProperty('opacity');
});

test('the loop of an endless motion closes', () => {
  const { offsets, y, rotation } = idleTable({ bob: 3, spin: 2, phase: 0.25 }, 1);
  expect(offsets).toHaveLength(97);
  expect((y as number[])[0]).toBeCloseTo((y as number[])[96]!, 9);
  expect([(rotation as number[])[0], (rotation as number[])[96]]).toEqual([90, 810]);
});
