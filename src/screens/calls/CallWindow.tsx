import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { AppModal } from '#/components/overlay/AppModal';
import { darkPalette, FixedTheme } from '#/components/theme';
import { SystemBars } from '#/platform/systemBars';

interface Props {
  /** The back button was pressed. */
  onBack: () => void;
  children: ReactNode;
}

/** A call over the whole screen, for as long as it is mounted. Dark in both themes. */
export function CallWindow({ onBack, children }: Props) {
  return (
    <AppModal visible animationType="slide" statusBarTranslucent onRequestClose={onBack}>
      <FixedTheme palette={darkPalette}>
        <SystemBars style="light" />
        <LinearGradient
          colors={['#2a2d45', '#15161f', '#0b0b10']}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={StyleSheet.absoluteFill}
        />
        {children}
      </FixedTheme>
    </AppModal>
  );
}
