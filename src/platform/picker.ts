import {
  getPendingResultAsync,
  type ImagePickerAsset,
  type ImagePickerOptions,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import { lostPicker, noteOpenPicker } from './openPicker';

export type MediaKind = 'images' | 'videos';

export interface PickerOptions {
  /** Photos when absent. */
  kinds?: MediaKind[];
  /** Compression of photos, 0 to 1. */
  quality?: number;
  /** Longest camera video. */
  maxSeconds?: number;
  /** The user cuts the photo to this shape, width to height, in the system's own editor. */
  aspect?: [number, number];
  /** Answer the photo's JPEG data too. */
  base64?: boolean;
  /** Several files, in the order of picking, at most this many. */
  limit?: number;
  /** By this name `lostPick` hands the files over if the phone ends the app meanwhile. */
  opener?: string;
}

export interface PickedFile {
  uri: string;
  /** Pixels, as the picture is seen. */
  width: number;
  height: number;
  type?: 'image' | 'video';
  mimeType?: string;
  /** Length of a video, always in milliseconds; absent when it isn't known. */
  duration?: number;
  /** Bytes. */
  fileSize?: number;
  base64?: string;
  /** A photo that can't be drawn, as browsers know fewer kinds than phones take. */
  unreadable?: true;
}

/** Whether a picker that is closed without a choice may never answer. */
export const mayStaySilent: boolean = false;

export async function askCameraPermission(): Promise<boolean> {
  return (await requestCameraPermissionsAsync()).granted;
}

/** Null when the user backs out. */
export async function openCamera(options: PickerOptions): Promise<PickedFile[] | null> {
  return launch(launchCameraAsync, options);
}

/** Null when the user backs out. */
export async function openLibrary(options: PickerOptions): Promise<PickedFile[] | null> {
  return launch(launchImageLibraryAsync, options);
}

/** What this opener's camera or gallery has handed over since the phone ended the app, once. */
export async function lostPick(opener: string): Promise<PickedFile[] | null> {
  if ((await lostPicker()) !== opener) return null;
  noteOpenPicker(null);
  const result = await getPendingResultAsync();
  return result && 'assets' in result ? picked(result) : null;
}

async function launch(open: typeof launchCameraAsync, options: PickerOptions): Promise<PickedFile[] | null> {
  noteOpenPicker(options.opener ?? null);
  try {
    return picked(await open(native(options)));
  } finally {
    noteOpenPicker(null);
  }
}

function native({ kinds, quality, maxSeconds, aspect, base64, limit }: PickerOptions): ImagePickerOptions {
  const several = limit !== undefined && limit > 1;
  return {
    ...(kinds && { mediaTypes: kinds }),
    ...(quality !== undefined && { quality }),
    ...(maxSeconds !== undefined && { videoMaxDuration: maxSeconds }),
    ...(aspect && { allowsEditing: true, aspect }),
    ...(base64 && { base64: true }),
    ...(several && { allowsMultipleSelection: true, orderedSelection: true, selectionLimit: limit }),
  };
}

function picked(result: ImagePickerResult): PickedFile[] | null {
  return result.canceled || result.assets.length === 0 ? null : result.assets.map(fileOf);
}

function fileOf(asset: ImagePickerAsset): PickedFile {
  const { uri, width, height, mimeType, fileSize } = asset;
  const video = asset.type === 'video' || asset.type === 'pairedVideo';
  return {
    uri,
    width,
    height,
    mimeType,
    fileSize,
    type: asset.type ? (video ? 'video' : 'image') : undefined,
    duration: asset.duration || undefined,
    base64: asset.base64 ?? undefined,
  };
}
