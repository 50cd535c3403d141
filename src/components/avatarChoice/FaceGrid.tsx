import { ScrollView, StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { memo } from '#/lib/memo';
import { BuiltinAvatarFace } from '../faces/BuiltinAvatarFace';
import { BUILTIN_AVATARS } from '../faces/builtinAvatars';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

interface Props {
  /** The id of the chosen face. */
  chosen: string | null;
  disabled: boolean;
  onChoose: (id: string) => void;
  /** Of the box, which scrolls. */
  style?: StyleProp<ViewStyle>;
}

/** The faces that everybody can wear. */
export const FaceGrid = memo(function FaceGrid({ chosen, disabled, onChoose, style }: Props) {
  const { primary } = useTheme();
  return (
    <ScrollView
      accessibilityRole="radiogroup"
      accessibilityLabel="Faces"
      style={[styles.box, style]}
      contentContainerStyle={styles.faces}
      nestedScrollEnabled
    >
      {BUILTIN_AVATARS.map(({ id }, index) => (
        <Touchable
          key={id}
          accessibilityRole="radio"
          label={`Face ${index + 1}`}
          aria-checked={id === chosen}
          disabled={disabled}
          onPress={() => onChoose(id)}
          style={[styles.face, id === chosen && { borderWidth: 2.5, borderColor: primary }]}
        >
          <BuiltinAvatarFace id={id} size={50} />
        </Touchable>
      ))}
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  box: { flexGrow: 0, flexShrink: 1 },
  faces: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 8 },
  // Six in a row.
  face: { width: '15%', aspectRatio: 1, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
});
