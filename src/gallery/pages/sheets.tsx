import type { GalleryPage } from '../types';

export const page: GalleryPage = { title: 'sheets', items: [] };
