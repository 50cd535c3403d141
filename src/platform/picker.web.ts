import { unload } from './mediaElement';
import type { MediaKind, PickedFile, PickerOptions } from './picker';
import { pictureSize } from './picture';

const ACCEPTED: Record<MediaKind, string> = { images: 'image/*', videos: 'video/*' };
/** Photos of other types may be unknown to other browsers, as those of one maker's phones are. */
const KNOWN_EVERYWHERE = ['image/png', 'image/gif', 'image/webp'];
/** A phone's browser has no room for many photos with all their pixels. */
const AT_ONCE = 3;
/** Long past the end of any video: the browser then looks for the real end. */
const FAR_AWAY_S = 1e7;

/** Older browsers don't tell that a file dialog was cancelled. */
export const mayStaySilent: boolean = true;

/** The browser's own camera window asks. */
export async function askCameraPermission(): Promise<boolean> {
  return true;
}

/** A phone's browser opens the camera, a computer's its files. */
export function openCamera(options: PickerOptions): Promise<PickedFile[] | null> {
  return pick(options, true);
}

export function openLibrary(options: PickerOptions): Promise<PickedFile[] | null> {
  return pick(options, false);
}

/** What a page has picked is gone with it. */
export async function lostPick(_opener: string): Promise<PickedFile[] | null> {
  return null;
}

async function pick(options: PickerOptions, camera: boolean): Promise<PickedFile[] | null> {
  const limit = options.limit ?? 1;
  const files = await chooseFiles(options.kinds ?? ['images'], camera, limit > 1);
  if (files.length === 0) return null;
  const wanted = files.slice(0, limit);
  const picked: PickedFile[] = [];
  while (picked.length < wanted.length) {
    const next = wanted.slice(picked.length, picked.length + AT_ONCE);
    picked.push(...(await Promise.all(next.map((file) => describe(file, options)))));
  }
  return picked;
}

/** None when the user backs out. */
function chooseFiles(kinds: MediaKind[], camera: boolean, several: boolean): Promise<File[]> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = kinds.map((kind) => ACCEPTED[kind]).join(',');
  input.multiple = several;
  if (camera) input.capture = 'environment';
  input.hidden = true;
  // Some browsers forget an input that isn't in the page while their window is open.
  document.body.append(input);
  return new Promise<File[]>((resolve) => {
    input.addEventListener('change', () => resolve(Array.from(input.files ?? [])), { once: true });
    input.addEventListener('cancel', () => resolve([]), { once: true });
    input.click();
  }).finally(() => input.remove());
}

function describe(file: File, options: PickerOptions): Promise<PickedFile> {
  return file.type.startsWith('video/') ? describeVideo(file) : describePhoto(file, options);
}

async function describeVideo(file: File): Promise<PickedFile> {
  const uri = URL.createObjectURL(file);
  const known = { uri, type: 'video', mimeType: file.type, fileSize: file.size } as const;
  const video = document.createElement('video');
  video.preload = 'metadata';
  video.muted = true;
  try {
    await until(video, 'loadedmetadata', () => (video.src = uri));
    // A recording that a browser made doesn't say how long it is.
    if (video.duration === Infinity)
      await until(video, 'durationchange', () => (video.currentTime = FAR_AWAY_S));
    const duration = Number.isFinite(video.duration) ? Math.round(video.duration * 1000) : undefined;
    return { ...known, width: video.videoWidth, height: video.videoHeight, duration };
  } catch {
    // A video that this browser can't play may still be sent.
    return { ...known, width: 0, height: 0 };
  } finally {
    unload(video);
  }
}

function until(
  video: HTMLVideoElement,
  name: 'loadedmetadata' | 'durationchange',
  begin: () => void,
): Promise<void> {
  return new Promise((resolve, reject) => {
    video.addEventListener(name, () => resolve(), { once: true });
    video.addEventListener('error', () => reject(new Error('The video can’t be read')), { once: true });
    begin();
  });
}

async function describePhoto(file: File, options: PickerOptions): Promise<PickedFile> {
  const { quality = 1 } = options;
  let bitmap: ImageBitmap;
  try {
    bitmap = await createImageBitmap(file);
  } catch {
    const photo = { ...described(file), width: 0, height: 0 };
    // Drawings give no bitmap, and are shown all the same.
    return pictureSize(photo.uri).then(
      () => photo,
      () => ({ ...photo, unreadable: true }),
    );
  }
  try {
    const { width, height } = cut(bitmap, options.aspect);
    const isFine = KNOWN_EVERYWHERE.includes(file.type) || (file.type === 'image/jpeg' && quality >= 1);
    if (isFine && !options.aspect && !options.base64) return { ...described(file), width, height };
    const canvas = document.createElement('canvas');
    canvas.width = width;
    canvas.height = height;
    canvas.getContext('2d')!.drawImage(bitmap, (width - bitmap.width) / 2, (height - bitmap.height) / 2);
    const photo = await jpeg(canvas, quality);
    // Else its pixels stay until the browser tidies up.
    canvas.width = 0;
    return {
      ...described(photo ?? file),
      width,
      height,
      base64: options.base64 ? await base64(photo ?? file) : undefined,
    };
  } finally {
    bitmap.close();
  }
}

function described(photo: Blob) {
  const type: PickedFile['type'] = photo.type.startsWith('image/') ? 'image' : undefined;
  return { uri: URL.createObjectURL(photo), type, mimeType: photo.type || undefined, fileSize: photo.size };
}

/** The largest part of the photo with the shape asked for, from its middle: a browser has no editor for it. */
function cut({ width, height }: ImageBitmap, aspect: [number, number] | undefined) {
  if (!aspect) return { width, height };
  const shape = aspect[0] / aspect[1];
  return width / height > shape
    ? { width: Math.round(height * shape), height }
    : { width, height: Math.round(width / shape) };
}

/** Null for a photo that is too large for the browser's canvas. */
function jpeg(canvas: HTMLCanvasElement, quality: number): Promise<Blob | null> {
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
}

async function base64(photo: Blob): Promise<string> {
  const reader = new FileReader();
  const read = new Promise<string>((resolve, reject) => {
    reader.addEventListener('load', () => resolve(reader.result as string));
    reader.addEventListener('error', () => reject(reader.error));
  });
  reader.readAsDataURL(photo);
  return (await read).split(',')[1]!;
}
