/*
 * Opens the voice post composer and the sheets for creating and picking pictures, and shows the
 * hashtag field by itself. Opens holds the open flag of each, and a toast reports most outcomes. A
 * picked cover is the exception: it is kept in state and drawn as a preview. The composer takes
 * its token from the current session.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AvatarCropHost } from '#/components/media/AvatarCropper';
import { CroppedImage } from '#/components/media/CroppedImage';
import { PhotoSourceSheet } from '#/components/media/PhotoSourceSheet';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { showToast } from '#/lib/toastBus';
import { CreateSheet } from '#/screens/stories/CreateSheet';
import { HashtagField } from '#/screens/voice/composer/HashtagField';
import { NewPostScreen } from '#/screens/voice/composer/NewPostScreen';
import { BothThemes } from '../BothThemes';
import { Opens } from '../Opens';
import type { GalleryPage } from '../types';
import { useSession } from '../useSession';

/**
 * The same source sheet answers in two forms: with `circle` it yields an asset that can be kept,
 * with `aspect` a string, of which the toast shows the first 30 characters.
 */
function Sheets() {
  // While this is null, the cover sheet gets no onRemove; once a cover is picked, removing it sets
  // null again and the preview goes.
  const [photo, setPhoto] = useState<PickedAsset | null>(null);
  return (
    <>
      <Opens label="Create">
        {(open, close) => <CreateSheet open={open} onClose={close} onPick={(kind) => showToast(kind)} />}
      </Opens>
      <Opens label="Cover">
        {(open, close) => (
          <PhotoSourceSheet
            open={open}
            onClose={close}
            title="Playlist cover"
            circle
            onPicked={setPhoto}
            onRemove={photo ? () => setPhoto(null) : undefined}
          />
        )}
      </Opens>
      <Opens label="Banner">
        {(open, close) => (
          <PhotoSourceSheet
            open={open}
            onClose={close}
            aspect={[3, 1]}
            onPicked={(text) => showToast(text.slice(0, 30))}
          />
        )}
      </Opens>
      {photo && <CroppedImage asset={photo} size={80} />}
      <AvatarCropHost />
    </>
  );
}

function Tags() {
  // Tags and the unfinished word live in one object, because the field reports both in a single
  // change. The cast widens the list to the readonly type, so that what the field sends back fits
  // the state.
  const [value, setValue] = useState({
    tags: ['latenight', 'kitchen', 'jazz_piano'] as readonly string[],
    draft: 'mo',
  });
  return <HashtagField {...value} onChange={setValue} />;
}

/** The page fills the frame that it stands in. */
function Composer() {
  // There may be no session, and the page is drawn all the same.
  const session = useSession();
  return (
    <View style={styles.phone}>
      <Opens label="Voice post">
        {(open, close) => (
          <NewPostScreen
            open={open}
            token={session?.token ?? ''}
            onClose={close}
            onPosted={({ caption }) => showToast(`Posted ${caption}`)}
          />
        )}
      </Opens>
      <Text style={styles.shell}>The shell</Text>
    </View>
  );
}

export const page: GalleryPage = {
  title: 'composer',
  items: [
    { name: 'composer', draw: Composer },
    { name: 'sheets', draw: () => <BothThemes>{<Sheets />}</BothThemes> },
    { name: 'hashtags', draw: () => <BothThemes>{<Tags />}</BothThemes> },
  ],
};

/**
 * The frame bounds the composer to a height of 800 and clips the rest. Its negative margins widen
 * it by 16 on each side.
 */
const styles = StyleSheet.create({
  phone: { height: 800, marginHorizontal: -16, overflow: 'hidden' },
  shell: { color: '#888888', margin: 16 },
});
