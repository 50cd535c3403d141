/** A file to upload, as pickers and recorders hand it over. */
export interface UploadAsset {
  uri: string;
  mimeType?: string | null;
  type?: 'image' | 'video' | 'audio' | null;
  fileSize?: number | null;
  /** The square that is cut out on the server: fractions of the picture, and degrees. */
  crop?: { x: number; y: number; w: number; h: number; rot?: number } | null;
}

const BY_EXTENSION = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['webp', 'image/webp'],
  ['heic', 'image/heic'],
  ['mp4', 'video/mp4'],
  ['mov', 'video/quicktime'],
  ['webm', 'video/webm'],
  ['m4a', 'audio/mp4'],
  ['aac', 'audio/aac'],
  ['mp3', 'audio/mpeg'],
  ['wav', 'audio/wav'],
  ['ogg', 'audio/ogg'],
]);

export function uploadType({ uri, mimeType, type }: UploadAsset): string {
  if (mimeType) return mimeType;
  const extension = uri.slice(uri.lastIndexOf('.') + 1).toLowerCase();
  const known = BY_EXTENSION.get(extension);
  if (known) return known;
  if (type === 'audio') return 'audio/mp4';
  return type === 'video' ? 'video/mp4' : 'image/jpeg';
}
