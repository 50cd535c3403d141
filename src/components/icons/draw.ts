// Path data for the shapes that icons are made of. All run clockwise, so that overlapping ones fill as one.

export function circle(x: number, y: number, r: number): string {
  return `M${x - r} ${y}a${r} ${r} 0 1 1 ${2 * r} 0a${r} ${r} 0 1 1-${2 * r} 0Z`;
}

/** A circle that runs the other way: it cuts a hole into what it lies in. */
export function hole(x: number, y: number, r: number): string {
  return `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0-${2 * r} 0Z`;
}

export function box(x: number, y: number, w: number, h: number, r: number): string {
  const corner = (dx: number, dy: number) => `a${r} ${r} 0 0 1 ${dx} ${dy}`;
  return (
    `M${x + r} ${y}h${w - 2 * r}${corner(r, r)}v${h - 2 * r}${corner(-r, r)}` +
    `h${2 * r - w}${corner(-r, -r)}v${2 * r - h}${corner(r, -r)}Z`
  );
}

/** A solid stroke with round ends, for the filled icons. */
export function bar(x1: number, y1: number, x2: number, y2: number, width = 2.2): string {
  const r = width / 2;
  const length = Math.hypot(x2 - x1, y2 - y1);
  const nx = ((y2 - y1) / length) * r;
  const ny = ((x1 - x2) / length) * r;
  const point = (x: number, y: number) => `${x.toFixed(2)} ${y.toFixed(2)}`;
  return (
    `M${point(x1 + nx, y1 + ny)}L${point(x2 + nx, y2 + ny)}A${r} ${r} 0 0 1 ${point(x2 - nx, y2 - ny)}` +
    `L${point(x1 - nx, y1 - ny)}A${r} ${r} 0 0 1 ${point(x1 + nx, y1 + ny)}Z`
  );
}
