import {
  pickAvatarFromGallery,
  pickFromGallery,
  takeAvatarPhoto,
  takePhoto,
  type PickedAsset,
} from '#/lib/pictures/pickImage';
import { Sheet } from '../sheets/Sheet';
import { SheetGroup, SheetRow } from '../sheets/SheetRow';

interface Common {
  open: boolean;
  onClose: () => void;
  /** Offers to remove the photo there is. */
  onRemove?: () => void;
  removeTitle?: string;
  title?: string;
}

interface Framed extends Common {
  /** The photo is framed in the app's own round cropper. */
  circle: true;
  onPicked: (photo: PickedAsset) => void;
}

interface Plain extends Common {
  circle?: false;
  /** Width and height of the system editor's frame. */
  aspect?: [number, number];
  /** The photo as a data address, else the address of its file. */
  onPicked: (photo: string) => void;
}

type Props = Framed | Plain;

/** Asks where a photo comes from, and brings it. */
export function PhotoSourceSheet(props: Props) {
  const { open, onClose, onRemove, removeTitle = 'Remove current photo', title = 'Change photo' } = props;

  function choose(source: 'camera' | 'library') {
    onClose();
    // Without a photo, for whatever reason, everything stays as it was.
    bring(props, source).catch((error: unknown) => console.warn('no photo came', error));
  }

  return (
    <Sheet open={open} onClose={onClose} title={title}>
      <SheetGroup>
        <SheetRow icon="camera" title="Take photo" onPress={() => choose('camera')} />
        <SheetRow icon="image" title="Choose from gallery" onPress={() => choose('library')} />
      </SheetGroup>
      {onRemove && (
        <SheetGroup>
          <SheetRow
            icon="trash"
            title={removeTitle}
            danger
            onPress={() => {
              onRemove();
              onClose();
            }}
          />
        </SheetGroup>
      )}
    </Sheet>
  );
}

async function bring(props: Props, source: 'camera' | 'library'): Promise<void> {
  if (props.circle) {
    const photo = await (source === 'camera' ? takeAvatarPhoto() : pickAvatarFromGallery());
    if (photo) props.onPicked(photo);
    return;
  }
  const photo = await (source === 'camera' ? takePhoto : pickFromGallery)(props.aspect);
  if (photo) props.onPicked(photo);
}
