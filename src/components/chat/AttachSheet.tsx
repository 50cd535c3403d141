import type { AttachSource } from '#/lib/chat/conversation/types';
import { CAMERA_VIDEO_SECS } from '#/lib/pictures/pickImage';
import { Sheet } from '../sheets/Sheet';
import { SheetGroup, SheetRow } from '../sheets/SheetRow';

interface Props {
  open: boolean;
  onClose: () => void;
  onPick: (source: AttachSource) => void;
}

export function AttachSheet({ open, onClose, onPick }: Props) {
  const pick = (source: AttachSource) => () => {
    onClose();
    onPick(source);
  };
  return (
    <Sheet open={open} onClose={onClose} title="Send a photo or video">
      <SheetGroup>
        <SheetRow icon="camera" title="Take a photo" onPress={pick('photo')} />
        <SheetRow
          icon="video"
          title={`Record a video (up to ${CAMERA_VIDEO_SECS} sec)`}
          onPress={pick('video')}
        />
        <SheetRow icon="image" title="Choose from gallery" onPress={pick('gallery')} />
      </SheetGroup>
    </Sheet>
  );
}
