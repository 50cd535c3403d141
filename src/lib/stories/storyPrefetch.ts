import type { StoryGroup } from '#/contract/stories';
import { mediaUrl } from '#/media';
import { prefetchPicture } from '#/platform/picture';

const FIRST_ITEMS = 4;
const WITHOUT_PICTURE = new Set<string | undefined>(['video', 'audio']);

/** Addresses that were fetched in this run of the app. */
const fetched = new Set<string>();

/** Loads the photos that the viewer shows first when somebody's stories are opened. */
export function prefetchStoryGroups(groups: StoryGroup[] | null | undefined): void {
  try {
    for (const { items } of groups ?? []) {
      for (const item of items.slice(0, FIRST_ITEMS)) {
        const address = WITHOUT_PICTURE.has(item?.kind) ? null : mediaUrl(item?.media_id);
        if (!address || fetched.has(address)) continue;
        fetched.add(address);
        // Kept under what the viewer's image view looks for: the address without its changing key.
        const picture = { uri: address, cacheKey: address.split('?', 1)[0] };
        prefetchPicture(picture).catch(() => fetched.delete(address));
      }
    }
  } catch {
    // Without it the viewer loads them itself.
  }
}
