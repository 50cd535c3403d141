import type { ReactNode } from 'react';

/** One page of the gallery: the widgets of an area, each in all its states. */
export interface GalleryPage {
  title: string;
  /** Drawn below each other, every one under its name. */
  items: { name: string; draw: () => ReactNode }[];
}
