import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { memo } from '#/lib/memo';
import { fadeDown } from '#/platform/clip';
import { BuiltinAvatarFace } from '../faces/BuiltinAvatarFace';
import { BUILTIN_AVATARS } from '../faces/builtinAvatars';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

interface Props {
  /** The id of the chosen face. */
  chosen: string | null;
  disabled: boolean;
  onChoose: (id: string) => void;
}

/** A face's part of the width: there are six in a row. */
const SHARE = 0.15;

const GAP = 8;
const MOST = 260;
/** The first row stands clear of where faces fade. */
const ABOVE = 14;
/** Scrolled faces must not reach the line above, which stands so far from here. */
const UNDER_WORDS = 8;

/** It ends within a row of faces, on phones of any width: whoever looks sees that there are more below. */
export function heightOfGrid(width: number): number {
  const row = width * SHARE + GAP;
  return Math.min(MOST, (Math.floor(MOST / row - 0.4) + 0.5) * row);
}

/** The faces that everybody can wear. */
export const FaceGrid = memo(function FaceGrid({ chosen, disabled, onChoose }: Props) {
  const { primary, isDark } = useTheme();
  const [width, setWidth] = useState(400);
  return (
    <ScrollView
      accessibilityRole="radiogroup"
      accessibilityLabel="Faces"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      fadingEdgeLength={18}
      style={[styles.box, fadeDown, { maxHeight: heightOfGrid(width) + ABOVE }]}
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
          style={[
            styles.face,
            isDark && styles.onLight,
            id === chosen && { borderWidth: 2.5, borderColor: primary },
          ]}
        >
          <BuiltinAvatarFace id={id} size={Math.min(50, Math.floor(width * SHARE))} />
        </Touchable>
      ))}
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  box: { flexGrow: 0, flexShrink: 1, marginTop: UNDER_WORDS - ABOVE },
  faces: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    rowGap: GAP,
    paddingTop: ABOVE,
    paddingBottom: 18,
  },
  face: {
    width: `${SHARE * 100}%`,
    aspectRatio: 1,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // Black outlines and black fur are lost on a dark page.
  onLight: { backgroundColor: '#c3c4cf' },
});
