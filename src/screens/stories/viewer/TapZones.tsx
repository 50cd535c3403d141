import { Pressable, StyleSheet, View } from 'react-native';
import { SpaceKey } from '#/components/SpaceKey';
import { hideKeyboard } from '#/platform/keyboard';
import { PASSES_SPACE } from '#/platform/keys';

interface Props {
  /** Otherwise touches go to what lies beneath, and keys do nothing. The zones stay: they may have the focus. */
  active: boolean;
  held: boolean;
  onNext: () => void;
  onPrevious: () => void;
  onHold: (holds: boolean) => void;
}

const HOLD_MS = 200;

/** A tap at the left goes back, one elsewhere on; a finger that rests holds the story, and so does Space. */
export function TapZones({ active, held, onNext, onPrevious, onHold }: Props) {
  const zone = (label: string, onPress: () => void, flex: number) => (
    <Pressable
      {...PASSES_SPACE}
      accessibilityRole="button"
      accessibilityLabel={label}
      delayLongPress={HOLD_MS}
      onPress={() => {
        if (!active) return;
        // A phone would leave the field its focus, and the next story would wait.
        hideKeyboard();
        onPress();
      }}
      onLongPress={() => active && onHold(true)}
      onPressOut={() => onHold(false)}
      style={{ flex }}
    />
  );
  return (
    <View style={[styles.zones, { pointerEvents: active ? 'auto' : 'none' }]}>
      {zone('Previous story', onPrevious, 0.3)}
      {zone('Next story', onNext, 1)}
      {active && <SpaceKey onPress={() => onHold(!held)} />}
    </View>
  );
}

const styles = StyleSheet.create({
  zones: { position: 'absolute', top: 70, bottom: 96, left: 0, right: 0, flexDirection: 'row' },
});
