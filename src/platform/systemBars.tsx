import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar } from 'expo-status-bar';

interface Props {
  /** What is written on them: light over a dark app. */
  style: 'light' | 'dark';
}

/** The phone's own bars above and below the app. The one that was mounted last has its way. */
export function SystemBars({ style }: Props) {
  return (
    <>
      <StatusBar style={style} />
      {/* Contrary to its types, this bar's `style` is the colour of what is written on it, too. */}
      <NavigationBar style={style} />
    </>
  );
}
