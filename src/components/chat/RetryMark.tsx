import { StyleSheet } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

/** Beside a message that wasn't sent: a tap sends it again. */
export function RetryMark({ onRetry }: { onRetry: () => void }) {
  // A chat may have any picture behind it.
  const { notify, bg } = useTheme();
  return (
    <Touchable
      label="Not sent — try again"
      reach={8}
      onPress={onRetry}
      style={[styles.mark, { borderColor: notify, backgroundColor: bg }]}
    >
      <Icon name="close" size={9} strokeWidth={3} color={notify} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  mark: {
    width: 17,
    height: 17,
    borderRadius: 9,
    borderWidth: 1.6,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
