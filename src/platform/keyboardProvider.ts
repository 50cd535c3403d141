import type { ReactNode } from 'react';
import { KeyboardProvider as Provider } from 'react-native-keyboard-controller';

/** Stands around the whole app: `keyboard` hears of the keyboard through it. */
export const KeyboardProvider: (props: { children: ReactNode }) => ReactNode = Provider;
