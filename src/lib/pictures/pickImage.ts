import {
  askCameraPermission,
  lostPick,
  openCamera,
  openLibrary,
  type PickerOptions,
} from '#/platform/picker';
import { accountInForce } from '../accountInForce';
import { STORY_VIDEO_MAX_SECONDS } from '../stories/mediaLimits';
import { showToast } from '../toastBus';
import { cropAvatar, type PickedAsset } from './avatarCropper';
import { pickerBegin, pickerEnd } from './pickerState';

export type { PickedAsset };

export interface MediaPick {
  asset: PickedAsset;
  kind: 'image' | 'video';
}

export interface MediaPickBatch {
  items: MediaPick[];
  /** How many files were picked beyond the limit. */
  over: number;
}

/** The longest videos that the camera takes, in seconds: for chats and for Moments. */
export const CAMERA_VIDEO_SECS = 15;
export const MOMENT_VIDEO_SECS = 1200;
/** For stories. Cameras end a little late, and a video that is too long for a story would be lost. */
const STORY_CAMERA_SECS = STORY_VIDEO_MAX_SECONDS - 1;

/** Picks past an album's limit are counted up to this many, so that the user can be told. */
const COUNTED_OVER = 20;
const TOLD_MS = 4_200;

export async function captureChatMedia(video = false): Promise<MediaPick | null> {
  return toPick(first(await capture(video, 0.7, 0.7, CAMERA_VIDEO_SECS)), video);
}

export async function captureMomentMedia(video = false): Promise<MediaPick | null> {
  return toPick(first(await capture(video, 0.8, 0.9, MOMENT_VIDEO_SECS, openerOf('Moment'))), video);
}

export async function pickChatMedia(): Promise<MediaPick | null> {
  const opener = openerOf('Moment');
  return toPick(first(await fromLibrary({ kinds: ['images', 'videos'], quality: 0.7, opener })));
}

/** What was taken or picked for a Moment while the phone ended the app. */
export async function lostMomentMedia(): Promise<MediaPick | null> {
  return toPick(first(await lostPick(openerOf('Moment'))));
}

export async function pickChatMediaMulti(limit = 10): Promise<MediaPickBatch | null> {
  const options: PickerOptions = { kinds: ['images', 'videos'], quality: 0.7, limit: limit + COUNTED_OVER };
  const picked = readable(await fromLibrary(options)).filter((asset) => asset.uri);
  if (picked.length === 0) return null;
  const items = picked.slice(0, limit).map((asset) => ({ asset, kind: kindOf(asset) }));
  return { items, over: Math.max(0, picked.length - limit) };
}

export async function pickScreenshots(limit = 5): Promise<PickedAsset[]> {
  return readable(await fromLibrary({ kinds: ['images'], quality: 0.6, limit })).slice(0, limit);
}

/** For the background of a chat. */
export async function pickBackdrop(): Promise<PickedAsset | null> {
  return first(await fromLibrary({ kinds: ['images'], quality: 0.85 }));
}

export async function pickAvatarFromGallery(): Promise<PickedAsset | null> {
  return cropAvatar(first(await fromLibrary({ kinds: ['images'], quality: 0.9 })));
}

export async function takeAvatarPhoto(): Promise<PickedAsset | null> {
  return cropAvatar(first(await fromCamera({ quality: 0.9 })));
}

/** What is picked for a story may be unreadable: its page says so itself. */
export async function recordStory(video = false): Promise<PickedAsset | null> {
  return (await capture(video, 0.8, 0.8, STORY_CAMERA_SECS, openerOf('Story')))?.[0] ?? null;
}

export async function pickStoryFromGallery(): Promise<PickedAsset | null> {
  const opener = openerOf('Story');
  return (await fromLibrary({ kinds: ['images', 'videos'], quality: 0.8, opener }))?.[0] ?? null;
}

/** What was taken or picked for a story while the phone ended the app. */
export async function lostStory(): Promise<PickedAsset | null> {
  return (await lostPick(openerOf('Story')))?.[0] ?? null;
}

export async function pickFromGallery(aspect: [number, number] = [1, 1]): Promise<string | null> {
  return toText(first(await fromLibrary({ aspect, quality: 0.5, base64: true })));
}

export async function takePhoto(aspect: [number, number] = [1, 1]): Promise<string | null> {
  return toText(first(await fromCamera({ aspect, quality: 0.5, base64: true })));
}

/** The system's library picker shows the user's photos without letting the app at them. */
export async function libraryPermission(): Promise<{ granted: boolean }> {
  return { granted: true };
}

/** Another account's composer must not get it. */
const openerOf = (kind: 'Moment' | 'Story', owner = accountInForce.get()) => `${kind} of ${owner}`;

/** The account leaves this phone: what it took while the phone ended the app is nobody's any more. */
export async function forgetLostMedia(owner: string): Promise<void> {
  for (const kind of ['Moment', 'Story'] as const)
    await lostPick(openerOf(kind, owner)).catch(() => undefined);
}

function capture(
  video: boolean,
  videoQuality: number,
  photoQuality: number,
  maxSeconds?: number,
  opener?: string,
) {
  const options: PickerOptions = video
    ? { kinds: ['videos'], quality: videoQuality, maxSeconds, opener }
    : { kinds: ['images'], quality: photoQuality, opener };
  return fromCamera(options);
}

async function fromCamera(options: PickerOptions): Promise<PickedAsset[] | null> {
  return (await askCameraPermission()) ? launch(openCamera, options) : null;
}

async function fromLibrary(options: PickerOptions): Promise<PickedAsset[] | null> {
  return (await libraryPermission()).granted ? launch(openLibrary, options) : null;
}

async function launch(open: typeof openLibrary, options: PickerOptions): Promise<PickedAsset[] | null> {
  pickerBegin();
  try {
    return await open(options).catch((error: unknown) => {
      if (!options.kinds) throw error;
      // Some phones know no picker for the kinds asked for; its own choice serves.
      return open({ ...options, kinds: undefined });
    });
  } finally {
    pickerEnd();
  }
}

function first(assets: PickedAsset[] | null): PickedAsset | null {
  return readable(assets)[0] ?? null;
}

/** The user is told of photos that nobody would see, and the others go on. */
function readable(assets: PickedAsset[] | null): PickedAsset[] {
  const picked = assets ?? [];
  const rest = picked.filter(({ unreadable }) => !unreadable);
  const lost = picked.length - rest.length;
  if (lost > 0) {
    const those = lost === 1 ? '1 photo that' : `${lost} photos that`;
    showToast(
      rest.length > 0 ? `Left out ${those} can’t be shown` : 'That photo can’t be shown — try another one',
      TOLD_MS,
    );
  }
  return rest;
}

function toPick(asset: PickedAsset | null, isVideo = false): MediaPick | null {
  return asset && { asset, kind: isVideo ? 'video' : kindOf(asset) };
}

function kindOf({ type, mimeType, uri }: PickedAsset): MediaPick['kind'] {
  const isVideo = type === 'video' || /video/i.test(mimeType ?? '') || /\.(mp4|mov|m4v|webm)$/i.test(uri);
  return isVideo ? 'video' : 'image';
}

function toText(asset: PickedAsset | null): string | null {
  return asset && (asset.base64 ? `data:image/jpeg;base64,${asset.base64}` : asset.uri);
}
