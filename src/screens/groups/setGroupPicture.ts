import type { Reply } from '#/contract';
import { pause } from '#/lib/pause';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { addressed } from '#/lib/pictures/pictureKey';
import { mediaUrl, uploadMedia } from '#/media';
import { prefetchPicture } from '#/platform/picture';
import { social } from '#/social';

const PICTURE_MS = 8_000;

/** Gives the group a new picture. Ends once that can be drawn, so that the page can drop the picked photo. */
export async function setGroupPicture(
  token: string,
  groupId: string,
  photo: PickedAsset,
): Promise<Reply<'/groups/update'>> {
  const { media_id } = await uploadMedia(token, { type: 'image', mimeType: 'image/jpeg', ...photo });
  const reply = await social.groupUpdate(token, groupId, { avatar_ref: media_id });
  const address = addressed(mediaUrl(media_id));
  if (address) await Promise.race([prefetchPicture(address).catch(() => undefined), pause(PICTURE_MS)]);
  return reply;
}
