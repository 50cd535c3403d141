import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { MOMENT_ASPECTS } from '#/lib/stories/framing';
import { Chip, Choice, Strip, useTone } from './controls';

interface Props {
  /** Of the media itself. */
  original: number;
  aspect: number;
  onAspect: (aspect: number) => void;
  onTurn: () => void;
  onReset: () => void;
}

/** The shape of a Moment's card, and how its picture sits in it. */
export function MomentBar({ original, aspect, onAspect, onTurn, onReset }: Props) {
  const { ink } = useTone();
  const shapes = [{ label: 'Original', aspect: original }, ...MOMENT_ASPECTS];
  // The picture's own shape may be one of the others, too: then the pressed one is chosen.
  const [pressed, setPressed] = useState('');
  const fitting = shapes.filter((shape) => Math.abs(shape.aspect - aspect) < 0.001);
  const chosen = fitting.find(({ label }) => label === pressed) ?? fitting[0];
  return (
    <View style={styles.bar}>
      <Text style={[styles.hint, { color: ink }]}>
        Pinch, drag and twist the picture to crop it to the card
      </Text>
      <Strip>
        <Choice label="Shape">
          {shapes.map((shape) => (
            <Chip
              key={shape.label}
              text={shape.label}
              chosen={shape === chosen}
              onPress={() => {
                setPressed(shape.label);
                onAspect(shape.aspect);
              }}
            />
          ))}
        </Choice>
        <Chip text="Rotate" onPress={onTurn} />
        <Chip text="Reset" onPress={onReset} />
      </Strip>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { width: '100%', gap: 4, pointerEvents: 'box-none' },
  hint: { opacity: 0.7, fontSize: 11.5, textAlign: 'center', paddingHorizontal: 8 },
});
