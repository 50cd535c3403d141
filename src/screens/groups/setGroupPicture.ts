import type { Reply } from '#/contract';
import { pause } from '#/lib/pause';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { addressed } from '#/lib/pictures/pictureKey';
import { mediaUrl, uploadMedia } from '#/media';
import { prefetchPicture } from '#/platform/picture';
import { social } from '#/social';

const PICTURE_MS = 8_000;

/** By group: the photo that was picked last. One that takes longer to upload never takes the place of the next choice. */
const newest = new Map<string, PickedAsset>();

/**
 * Gives the group a new picture. Ends once that can be drawn, so that the page can drop the picked photo. Answers null
 * if another choice has been made meanwhile.
 */
export async function setGroupPicture(
  token: string,
  groupId: string,
  photo: PickedAsset,
): Promise<Reply<'/groups/update'> | null> {
  newest.set(groupId, photo);
  const { media_id } = await uploadMedia(token, { type: 'image', mimeType: 'image/jpeg', ...photo });
  if (newest.get(groupId) !== photo) return null;
  const reply = await social.groupUpdate(token, groupId, { avatar_ref: media_id });
  const address = addressed(mediaUrl(media_id));
  if (address) await Promise.race([prefetchPicture(address).catch(() => undefined), pause(PICTURE_MS)]);
  return reply;
}

export function removeGroupPicture(token: string, groupId: string): Promise<Reply<'/groups/update'>> {
  newest.delete(groupId);
  return social.groupUpdate(token, groupId, { remove_avatar: true });
}
