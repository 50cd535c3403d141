import { type Channel, type KeyframeTable, isNeutral } from './keyframeTable';

/**
 * A table as browsers want it: rows from 0 to 1 exactly, all with the same entries, or whole turns are lost. An opacity
 * that never changes isn't among them: every one that is costs something in every frame.
 */
export function browserKeyframes(table: KeyframeTable): Keyframe[] {
  const { x = 0, y = 0, rotation = 0, scale = 1, scaleX = 1, scaleY = 1, opacity } = table;
  const turns = !isNeutral(rotation, 0);
  const grows = !isNeutral(scale, 1);
  const stretches = !isNeutral(scaleX, 1) || !isNeutral(scaleY, 1);
  return rowsOf(table.offsets).map(({ offset, row }) => ({
    offset,
    transform: [
      `translate(${valueAt(x, row)}px, ${valueAt(y, row)}px)`,
      turns && `rotate(${valueAt(rotation, row)}deg)`,
      grows && `scale(${valueAt(scale, row)})`,
      stretches && `scale(${valueAt(scaleX, row)}, ${valueAt(scaleY, row)})`,
    ]
      .filter(Boolean)
      .join(' '),
    ...(typeof opacity === 'object' && { opacity: valueAt(opacity, row) }),
  }));
}

/** `row` may lie between two rows of the table: where it crosses 1. */
function rowsOf(offsets: readonly number[]): { offset: number; row: number }[] {
  const rows = offsets.flatMap((offset, row) => (offset <= 1 ? [{ offset, row }] : []));
  const first = rows[0];
  const last = rows.at(-1);
  if (!first || !last) return [];
  if (first.offset > 0) rows.unshift({ offset: 0, row: 0 });
  if (last.offset < 1) {
    const beyond = offsets[last.row + 1];
    const share = beyond === undefined ? 0 : (1 - last.offset) / (beyond - last.offset);
    rows.push({ offset: 1, row: last.row + share });
  }
  return rows;
}

function valueAt(channel: Channel, row: number): number {
  if (typeof channel === 'number') return channel;
  const before = channel[Math.floor(row)] ?? 0;
  const after = channel[Math.ceil(row)] ?? before;
  return before + (after - before) * (row % 1);
}
