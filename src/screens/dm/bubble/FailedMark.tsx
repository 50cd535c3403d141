import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { RetryMark } from '#/components/chat/RetryMark';
import { useBubbleWidth } from './useBubbleWidth';

interface Props {
  failed: boolean;
  onRetry: () => void;
  /** The own bubble. */
  children: ReactNode;
}

/** An own message; one that wasn't sent has the mark to try again beside it. */
export function FailedMark({ failed, onRetry, children }: Props) {
  const maxWidth = useBubbleWidth();
  return (
    <View style={[styles.row, failed ? styles.wide : { maxWidth }]}>
      {failed && <RetryMark onRetry={onRetry} />}
      <View style={styles.bubble}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { alignSelf: 'flex-end', flexDirection: 'row', alignItems: 'center', gap: 6 },
  wide: { maxWidth: '84%' },
  bubble: { flexShrink: 1 },
});
