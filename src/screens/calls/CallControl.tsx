import { useEffect, useState, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AimShield } from '#/components/aim';
import { Icon, type IconName } from '#/components/icons/Icon';
import { Touchable } from '#/components/Touchable';
import { keepToastsAbove } from '#/lib/toastBus';

export const RED = '#ff3b30';
const GREEN = '#22c55e';

interface Props {
  icon: IconName;
  label: string;
  /** For screen readers, where the label says too little without the icon. */
  meaning?: string;
  onPress: () => void;
  /** White, with a dark icon: something is other than usual. */
  highlighted?: boolean;
  color?: string;
  disabled?: boolean;
  /** For the two answers to a call. */
  large?: boolean;
}

/** One of the round buttons of a call, with its label underneath. */
export function CallControl({ icon, label, meaning, onPress, highlighted, color, disabled, large }: Props) {
  const size = large ? 72 : 60;
  const ground = color ?? (highlighted ? '#ffffff' : 'rgba(255,255,255,0.16)');
  return (
    <Touchable
      label={meaning}
      onPress={onPress}
      disabled={disabled}
      // An answer gives way to the buttons of the call: a second tap would turn the camera on there.
      givesWay={large}
      style={[styles.control, large && styles.wide, disabled && styles.disabled]}
    >
      <View style={[styles.disc, { width: size, borderRadius: size / 2, backgroundColor: ground }]}>
        <Icon name={icon} size={large ? 30 : 26} color={highlighted ? '#111114' : '#ffffff'} />
      </View>
      <Text style={styles.label} numberOfLines={2}>
        {label}
      </Text>
    </Touchable>
  );
}

interface AnswersProps {
  /** The label of the button that accepts. */
  accept: string;
  answering: boolean;
  onAccept: () => void;
  onDecline: () => void;
}

/** The two answers to a call that rings. */
export function CallAnswers({ accept, answering, onAccept, onDecline }: AnswersProps) {
  return (
    <CallControls>
      <CallControl icon="call-end" label="Decline" color={RED} onPress={onDecline} large />
      <CallControl icon="phone" label={accept} color={GREEN} onPress={onAccept} disabled={answering} large />
      {/* They come up where a tab or a field was. */}
      <AimShield slides />
    </CallControls>
  );
}

/** The buttons along the lower edge of a call. */
export function CallControls({ children }: { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  useEffect(() => keepToastsAbove(height), [height]);
  return (
    <View
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.row, { paddingBottom: bottom + 14 }]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', paddingHorizontal: 8, gap: 8 },
  control: { flexBasis: 68, flexShrink: 1, alignItems: 'center' },
  wide: { flexBasis: 130 },
  disabled: { opacity: 0.5 },
  // Five of them are smaller on a narrow phone.
  disc: { maxWidth: '100%', aspectRatio: 1, alignItems: 'center', justifyContent: 'center' },
  label: {
    marginTop: 8,
    // Two lines, so that a longer one moves nothing.
    minHeight: 32,
    lineHeight: 16,
    color: '#ffffff',
    fontSize: 12.5,
    fontWeight: '500',
    textAlign: 'center',
  },
});
