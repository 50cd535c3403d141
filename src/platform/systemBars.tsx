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
      {/* Its types say the reverse, but it too takes the colour of what is written. */}
      <NavigationBar style={style} />
    </>
  );
}
