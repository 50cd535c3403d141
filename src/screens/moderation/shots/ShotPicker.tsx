import { StyleSheet, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { Icon, type IconName } from '#/components/icons/Icon';
import { FastImage } from '#/components/media/FastImage';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { MOST_SHOTS, type useShots } from './useShots';

interface Props {
  picker: ReturnType<typeof useShots>;
  addIcon: IconName;
  /** They are being sent. */
  disabled: boolean;
}

export function ShotPicker({ picker, addIcon, disabled }: Props) {
  const theme = useTheme();
  return (
    <View style={styles.shots}>
      {picker.shots.map(({ uri }, index) => (
        <View key={`${uri} ${index}`}>
          <FastImage source={{ uri }} style={styles.shot} />
          <IconButton
            icon="close"
            label={`Remove screenshot ${index + 1}`}
            size={22}
            iconSize={12}
            strokeWidth={2.4}
            color="#ffffff"
            ground="rgba(0,0,0,0.62)"
            reach={8}
            disabled={disabled}
            onPress={() => picker.remove(index)}
            style={styles.remove}
          />
        </View>
      ))}
      {picker.shots.length < MOST_SHOTS && (
        <Touchable
          label="Add a screenshot"
          disabled={disabled}
          onPress={() => void picker.add()}
          style={[styles.shot, styles.add, { borderColor: theme.hairline, backgroundColor: theme.card }]}
        >
          <Icon name={addIcon} size={24} color={theme.text2} />
        </Touchable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  shots: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 10 },
  shot: { width: 84, height: 84, borderRadius: 14 },
  add: { borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
  remove: { position: 'absolute', top: 5, right: 5 },
});
