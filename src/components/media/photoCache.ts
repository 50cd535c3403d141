import { useEffect, useState } from 'react';
import { pictureKey } from '#/lib/pictures/pictureKey';
import { preloadPicture, type LoadedPicture } from '#/platform/picture';

const MOST_PHOTOS = 200;

/** Photos of people, decoded; the one that came first goes first. Kept so that lists don't flash when they come back. */
const photos = new Map<string, LoadedPicture>();
const loading = new Set<string>();

/**
 * The photo once it is decoded, in the very first frame when it was before; each of the `tries` asks for it again. Files
 * of this device are not kept.
 */
export function useLoadedPhoto(address: string | null, tries = 0): LoadedPicture | null {
  const [shown, setShown] = useState(() => ({ address, photo: keptPhoto(address) }));
  if (shown.address !== address) setShown({ address, photo: keptPhoto(address) });

  useEffect(() => {
    let current = true;
    void loadPhoto(address).then((photo) => {
      if (photo && current) setShown({ address, photo });
    });
    return () => {
      current = false;
    };
  }, [address, tries]);
  return shown.address === address ? shown.photo : null;
}

export function keptPhoto(address: string | null): LoadedPicture | null {
  const key = keyOf(address);
  return (key && photos.get(key)) || null;
}

/** Answers null when there is nothing new: the photo is kept already, is on its way for another avatar, or can't be had. */
export async function loadPhoto(address: string | null): Promise<LoadedPicture | null> {
  const key = keyOf(address);
  if (!address || !key || photos.has(key) || loading.has(key)) return null;
  loading.add(key);
  try {
    const photo = await preloadPicture({ uri: address, cacheKey: key });
    photos.set(key, photo);
    if (photos.size > MOST_PHOTOS) photos.delete(photos.keys().next().value ?? key);
    return photo;
  } catch {
    return null;
  } finally {
    loading.delete(key);
  }
}

function keyOf(address: string | null): string | null {
  return address && /^https?:/i.test(address) ? pictureKey(address) : null;
}
