import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useBubbleWidth } from './useBubbleWidth';

interface Props {
  failed: boolean;
  onRetry: () => void;
  /** The own bubble. */
  children: ReactNode;
}

/** Beside a message that wasn't sent: a tap sends it again. */
export function FailedMark({ failed, onRetry, children }: Props) {
  const { notify } = useTheme();
  const maxWidth = useBubbleWidth();
  return (
    <View style={[styles.row, failed ? styles.wide : { maxWidth }]}>
      {failed && (
        <Touchable
          label="Not sent — try again"
          reach={8}
          onPress={onRetry}
          style={[styles.mark, { borderColor: notify }]}
        >
          <Icon name="close" size={9} strokeWidth={3} color={notify} />
        </Touchable>
      )}
      <View style={styles.bubble}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { alignSelf: 'flex-end', flexDirection: 'row', alignItems: 'center', gap: 6 },
  wide: { maxWidth: '84%' },
  bubble: { flexShrink: 1 },
  mark: {
    width: 17,
    height: 17,
    borderRadius: 9,
    borderWidth: 1.6,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
