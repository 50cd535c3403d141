import { closeStream, flipCamera } from '#/platform/rtc';
import type { Readable } from '../store';
import { CAMERA_FAILURE, hasLostCamera, onCameraLost } from './media';

interface CameraView {
  cameraOn: boolean;
  front: boolean;
  error: string;
}

interface CameraCall {
  view: Readable<CameraView>;
  show: (changes: Partial<CameraView>) => void;
  isOpen: () => boolean;
  /** The own stream and the connections that send it; null while there is no camera to turn. */
  media: () => { stream: MediaStream; connections: RTCPeerConnection[] } | null;
  /** Hears of each turn that begins; it settles without a failure. */
  turning?: (turn: Promise<void>) => void;
  /** Another camera is in use now. */
  turned: () => void;
  lost: () => void;
}

/** Turns the camera in a call to the other side, and opens it again after it was unplugged or taken away. */
export function createOwnCamera({ view, show, isOpen, media, turning, turned, lost }: CameraCall) {
  let isTurning = false;

  /** Opens the camera on that side in the place of the one in use. */
  async function turnTo(front: boolean): Promise<void> {
    const sent = media();
    if (isTurning || !sent) return;
    isTurning = true;
    const before = view.get().front;
    show({ front });
    const turn = flipCamera({ ...sent, front }).catch(() => show({ front: before }));
    turning?.(turn);
    await turn;
    isTurning = false;
    // The other camera may have opened after the call had gone.
    if (!isOpen()) return closeStream(sent.stream);
    // Neither side's camera opened, and the one before is closed.
    if (hasLostCamera(sent.stream)) return lost();
    onCameraLost(sent.stream, lost);
    turned();
  }

  return {
    flip: () => turnTo(!view.get().front),
    /** Opens a lost camera again before it is turned on; answers whether there is one. */
    async revive(stream: MediaStream): Promise<boolean> {
      if (!hasLostCamera(stream)) return true;
      if (isTurning) return false;
      await turnTo(view.get().front);
      if (!isOpen()) return false;
      const isBack = !hasLostCamera(stream);
      show({ error: isBack ? '' : CAMERA_FAILURE });
      return isBack;
    },
  };
}
