import type { GalleryPage } from '../types';

export const page: GalleryPage = { title: 'cropper', items: [] };
