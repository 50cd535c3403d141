// Where the parts of the logo stand. The pictures are drawn to these numbers too.

/** The edge of the mark in the launch intro. */
export const MARK_SIZE = 84;
/** The dot that the ring forms around, from the middle of the mark. */
export const DOT = { x: 4.5, y: -30.75 };
/** The same dot from the middle of the window, where the intro has the word in the middle and the mark above it. */
export const REST = { x: 4.5, y: -113.45 };

export const RING_FRAMES = 49;
export const RING_COLS = 7;
/** One frame shows a little more than the mark, so that nothing is cut at its edges. */
export const RING_CELL_SCALE = 15 / 14;

export const WRITE_FRAMES = 40;
export const WRITE_COLS = 8;
export const WRITE_FRAME_W = 368;
export const WRITE_FRAME_H = 180;
