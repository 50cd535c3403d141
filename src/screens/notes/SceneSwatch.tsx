import { StyleSheet, View } from 'react-native';
import { NoteBg } from '#/components/note/NoteCard';
import { Touchable } from '#/components/Touchable';
import { memo } from '#/lib/memo';
import { PictureView, SvgPicture } from '#/platform/picture';
import { heroOf, NOTE_THUMBS } from './noteThumbs';

interface Props {
  id: string;
  name: string;
  selected: boolean;
  onPick: (id: string) => void;
  /** Around the chosen one. */
  ring: string;
}

/** One scene to pick for a note. */
export const SceneSwatch = memo(function SceneSwatch({ id, name, selected, onPick, ring }: Props) {
  const thumb = NOTE_THUMBS.get(id);
  return (
    <Touchable
      accessibilityRole="radio"
      aria-checked={selected}
      label={name}
      onPress={() => onPick(id)}
      style={[styles.ring, { borderColor: selected ? ring : 'transparent' }]}
    >
      <View style={styles.disc}>
        {thumb === undefined ? <Scene id={id} /> : <PictureView source={thumb} style={styles.thumb} />}
      </View>
    </Touchable>
  );
});

function Scene({ id }: { id: string }) {
  const hero = heroOf(id);
  return (
    <>
      <NoteBg sceneId={id} />
      {hero && <SvgPicture xml={hero} width={30} height={30} />}
    </>
  );
}

const styles = StyleSheet.create({
  ring: {
    width: 42,
    height: 42,
    borderRadius: 21,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  disc: {
    width: 34,
    height: 34,
    borderRadius: 17,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  thumb: { width: 34, height: 34 },
});
