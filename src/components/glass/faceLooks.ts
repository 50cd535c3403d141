/** How strong each layer of a glass face is; all but `ink` are opacities. */
export interface FaceLook {
  /** The body's colour, and its opacity at the top and at the bottom. */
  ink: string;
  body: [number, number];
  /** The dark band along the inside of the border. */
  band: number;
  /** The light on the upper half. */
  sheen: number;
  /** The border line at four places along the diagonal. */
  rim: [number, number, number, number];
  /** The colours at both ends of the diagonal. */
  fringe: number;
  spot: number;
  lip: number;
  inner: number;
  /** A thin dark outline, where the ground is light. */
  edge?: number;
  streak: number;
  /** The darkening towards the bottom. */
  depth: number;
}

const LOOKS: Record<'dark' | 'darkRaised' | 'light' | 'lightRaised', FaceLook> = {
  dark: {
    ink: '#ffffff',
    body: [0.14, 0.05],
    band: 0.14,
    sheen: 0.12,
    rim: [0.5, 0.14, 0.06, 0.34],
    fringe: 0.12,
    spot: 0.3,
    lip: 0.16,
    inner: 0.14,
    streak: 0.22,
    depth: 0.22,
  },
  darkRaised: {
    ink: '#ffffff',
    body: [0.2, 0.08],
    band: 0.16,
    sheen: 0.16,
    rim: [0.55, 0.2, 0.08, 0.4],
    fringe: 0.14,
    spot: 0.32,
    lip: 0.18,
    inner: 0.16,
    streak: 0.28,
    depth: 0.28,
  },
  light: {
    ink: '#ffffff',
    body: [0.8, 0.55],
    band: 0.06,
    sheen: 0.7,
    rim: [1, 0.8, 0.5, 1],
    fringe: 0.2,
    spot: 0.95,
    lip: 0.75,
    inner: 0.85,
    edge: 0.12,
    streak: 0.9,
    depth: 0.1,
  },
  lightRaised: {
    ink: '#ffffff',
    body: [1, 0.86],
    band: 0.07,
    sheen: 0.9,
    rim: [1, 0.9, 0.6, 1],
    fringe: 0.28,
    spot: 1,
    lip: 0.9,
    inner: 0.95,
    edge: 0.16,
    streak: 1,
    depth: 0.12,
  },
};

export function faceLook(dark: boolean, raised: boolean): FaceLook {
  if (dark) return raised ? LOOKS.darkRaised : LOOKS.dark;
  return raised ? LOOKS.lightRaised : LOOKS.light;
}

/** The corner radius and the width of the dark band for a surface of this size. */
export function faceShape(w: number, h: number, radius: number): { r: number; band: number } {
  return { r: Math.min(radius, h / 2, w / 2), band: Math.min(5, 0.14 * h) };
}

export const PINK = '#ff5f9e';
export const BLUE = '#4fc8ff';
