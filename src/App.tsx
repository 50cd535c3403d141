import font from '@expo-google-fonts/grand-hotel/400Regular/GrandHotel_400Regular.ttf';
import { lazy, Suspense, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PhoneFrame } from './components/page/PhoneFrame';
import { LOGO_FONT } from './lib/brand';
import { pause } from './lib/pause';
import { applyUpdateAtStart } from './lib/updates/updates';
import { isFontLoaded, loadFont } from './platform/fonts';
import { galleryPage } from './platform/page';
import { LaunchIntro } from './screens/intro/LaunchIntro';
import { Splash } from './screens/intro/Splash';

// All else lies behind them: the first picture doesn't wait for it.
const Screens = lazy(loadScreens);
let screens: ReturnType<typeof fetchScreens> | undefined;

const SCREENS_AGAIN_MS = 1000;
const HIDDEN_MS = 300;
/** If the word mark's font hasn't come by then, the system's font stands in. */
const FONT_WAIT_MS = 3000;
const IN_GALLERY = process.env.EXPO_PUBLIC_GALLERY === '1' && galleryPage() !== null;

// Both take a while and need nothing that is drawn.
void applyUpdateAtStart();
const fontSettled = Promise.race([loadFont(LOGO_FONT, font).catch(() => undefined), pause(FONT_WAIT_MS)]);

export function App() {
  const [fontReady, setFontReady] = useState(() => isFontLoaded(LOGO_FONT));
  useEffect(() => {
    void loadScreens();
    void fontSettled.then(() => setFontReady(true));
  }, []);
  return (
    <PhoneFrame>
      <View style={styles.page}>
        <Suspense fallback={<Splash />}>{fontReady ? <Screens /> : <Splash />}</Suspense>
      </View>
      {!IN_GALLERY && <LaunchIntro />}
    </PhoneFrame>
  );
}

function loadScreens() {
  screens ??= fetchScreens();
  return screens;
}

/** In a browser the screens come over the network, which may be gone for a while: the logo stands until then. */
async function fetchScreens() {
  await painted();
  for (;;) {
    try {
      return { default: (await import('./Screens')).Screens };
    } catch (error) {
      console.warn('the screens could not be loaded', error);
      await pause(SCREENS_AGAIN_MS);
    }
  }
}

/** The logo is painted first, as the screens' code blocks drawing while it starts. A hidden page paints nothing. */
function painted(): Promise<unknown> {
  const frame = new Promise((go) => requestAnimationFrame(() => setTimeout(go, 0)));
  return Promise.race([frame, pause(HIDDEN_MS)]);
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: '#0a0b0f' } });
