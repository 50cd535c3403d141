import { useState } from 'react';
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

/** A face's part of the width: there are six in a row. */
const SHARE = 0.15;

/** The faces that everybody can wear. */
export const FaceGrid = memo(function FaceGrid({ chosen, disabled, onChoose, style }: Props) {
  const { primary } = useTheme();
  const [width, setWidth] = useState(Infinity);
  return (
    <ScrollView
      accessibilityRole="radiogroup"
      accessibilityLabel="Faces"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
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
          <BuiltinAvatarFace id={id} size={Math.min(50, Math.floor(width * SHARE))} />
        </Touchable>
      ))}
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  box: { flexGrow: 0, flexShrink: 1 },
  faces: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 8 },
  face: {
    width: `${SHARE * 100}%`,
    aspectRatio: 1,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
