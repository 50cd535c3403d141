import type { PickedFile } from '#/platform/picker';
import { createStore } from '../store';
import type { AvatarCrop } from './cropMath';

/** A file that was picked or taken; an avatar photo carries the square it is cut to. */
export interface PickedAsset extends PickedFile {
  crop?: AvatarCrop;
}

export interface CropRequest {
  asset: PickedAsset;
  /** null: the user backed out. */
  answer: (asset: PickedAsset | null) => void;
}

/** What the cropper on show is asked to frame. */
export const cropRequest = createStore<CropRequest | null>(null);

let hosts = 0;

/** Called by the view that shows the cropper, for as long as it is there. */
export function hostCropper(): () => void {
  hosts += 1;
  return () => {
    hosts -= 1;
    if (hosts === 0) cropRequest.get()?.answer(null);
  };
}

/** Lets the user frame a photo in a circle. Without a place to show that, the photo comes back as it is. */
export function cropAvatar(asset: PickedAsset | null): Promise<PickedAsset | null> {
  if (hosts === 0 || !asset?.uri) return Promise.resolve(asset);
  // A photo picked meanwhile takes the place of the one on show.
  cropRequest.get()?.answer(null);
  return new Promise((resolve) => {
    const request: CropRequest = {
      asset,
      answer(framed) {
        cropRequest.set((now) => (now === request ? null : now));
        resolve(framed);
      },
    };
    cropRequest.set(request);
  });
}
