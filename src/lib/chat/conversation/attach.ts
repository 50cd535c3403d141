import {
  CAMERA_VIDEO_SECS,
  captureChatMedia,
  pickChatMediaMulti,
  type MediaPick,
} from '#/lib/pictures/pickImage';
import { openFile } from '#/platform/files';
import { mayStaySilent } from '#/platform/picker';
import { errorText } from '../../errorText';
import { showToast } from '../../toastBus';
import { ALBUM_LIMIT_TEXT, ALBUM_MAX, albumTag, newAlbumId } from '../albums';
import type { ChatRules, OwnMessage } from './adapter';
import { change, type ChatCore } from './core';
import type { AttachSource } from './types';

export type Attachment = Pick<OwnMessage, 'kind' | 'file' | 'duration_s' | 'alb'>;

const PHOTO_BYTES = 8 * 1024 * 1024;
const VIDEO_BYTES = 25 * 1024 * 1024;
const NOTICE_MS = 3_200;

type Limits = Pick<ChatRules, 'galleryVideo' | 'readsSizes'>;

/** Lets the user pick, says what is too large, and hands on the rest. */
export function createAttach<Head>(core: ChatCore<Head>, send: (files: Attachment[]) => Promise<void>) {
  const { rules } = core.adapter;
  let busy = false;
  let notice: ReturnType<typeof setTimeout> | undefined;

  async function pick(source: AttachSource): Promise<MediaPick[]> {
    if (source !== 'gallery') {
      const taken = await captureChatMedia(source === 'video');
      return taken?.asset.uri ? [taken] : [];
    }
    const { items = [], over = 0 } = (await pickChatMediaMulti(ALBUM_MAX)) ?? {};
    if (over > 0) {
      change(core, { notice: ALBUM_LIMIT_TEXT });
      clearTimeout(notice);
      notice = setTimeout(() => change(core, { notice: '' }), NOTICE_MS);
    }
    return items;
  }

  return async (source: AttachSource): Promise<void> => {
    if (busy) return;
    // A file dialog that is left without a choice may never say so.
    busy = rules.onePickAtATime && !mayStaySilent;
    change(core, { status: '' });
    try {
      const picks = await pick(source);
      busy = rules.onePickAtATime;
      const reasons: string[] = [];
      const fit: MediaPick[] = [];
      for (const item of picks) {
        const reason = await refusal(item, source, rules);
        if (reason) reasons.push(reason);
        else fit.push(item);
      }
      if (reasons.length > 0) showToast(refusalText(reasons, picks.length));
      if (fit.length > 0) await send(inAlbum(fit));
    } catch (error) {
      if (rules.pickerFailed) change(core, { status: errorText(error) || rules.pickerFailed });
    } finally {
      busy = false;
    }
  };
}

/** Why a file can't be sent; "" when it can. A size that nobody knows passes. */
export async function refusal(item: MediaPick, source: AttachSource, limits: Limits): Promise<string> {
  const { asset, kind } = item;
  const bytes = asset.fileSize || (limits.readsSizes ? await sizeOf(asset.uri) : 0);
  if (kind === 'image') return bytes > PHOTO_BYTES ? 'Photo is too large — the limit is 8 MB' : '';
  const seconds = secondsOf(item);
  if (source === 'video' && seconds > CAMERA_VIDEO_SECS + 1) {
    return `That video is ${seconds} sec — record again, up to ${CAMERA_VIDEO_SECS} sec`;
  }
  if (seconds > limits.galleryVideo) {
    return `Video is too long — the limit is ${limits.galleryVideo} seconds`;
  }
  return bytes > VIDEO_BYTES ? 'Video is too large — the limit is 25 MB' : '';
}

function refusalText(reasons: string[], picked: number): string {
  if (picked === 1) return reasons[0] ?? '';
  return `${reasons.length} file${reasons.length === 1 ? '' : 's'} left out — too large or too long`;
}

/** Two pictures of one pick and more are an album. Videos stay by themselves. */
function inAlbum(picks: MediaPick[]): Attachment[] {
  const pictures = picks.filter(({ kind }) => kind === 'image');
  const album = pictures.length > 1 ? newAlbumId() : null;
  return picks.map((item) => {
    const { asset, kind } = item;
    const { uri, mimeType, fileSize } = asset;
    const isInAlbum = album && kind === 'image';
    return {
      kind,
      file: { uri, mimeType, fileSize, type: kind },
      duration_s: secondsOf(item),
      ...(isInAlbum && { alb: albumTag(album, pictures.indexOf(item), pictures.length) }),
    };
  });
}

function secondsOf({ asset, kind }: MediaPick): number {
  return kind === 'video' ? Math.round((asset.duration ?? 0) / 1000) : 0;
}

async function sizeOf(uri: string): Promise<number> {
  try {
    const file = await openFile(uri);
    file.close();
    return file.size;
  } catch {
    return 0;
  }
}
