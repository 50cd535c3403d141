import font from '@expo-google-fonts/grand-hotel/400Regular/GrandHotel_400Regular.ttf';
import { lazy, Suspense, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AppAlertHost } from './components/overlay/AppAlertHost';
import { Guarded } from './components/overlay/Guarded';
import { LeavingShield } from './components/overlay/LeavingShield';
import { OverlayHost } from './components/overlay/OverlayHost';
import { PhoneFrame } from './components/page/PhoneFrame';
import { ThemeProvider } from './components/theme';
import { dismissAppAlert } from './lib/appAlert';
import { LOGO_FONT } from './lib/brand';
import { pause } from './lib/pause';
import { touchProps } from './lib/touchAnchor';
import { applyUpdateAtStart } from './lib/updates/updates';
import { isFontLoaded, loadFont } from './platform/fonts';
import { KeyboardProvider } from './platform/keyboardProvider';
import { galleryPage } from './platform/page';
import { LaunchIntro } from './screens/intro/LaunchIntro';
import { Splash } from './screens/intro/Splash';

// The bundler leaves the gallery out of builds without this setting.
const Gallery =
  process.env.EXPO_PUBLIC_GALLERY === '1' && galleryPage() !== null
    ? lazy(() => import('./gallery/Gallery').then((it) => ({ default: it.Gallery })))
    : null;

// All the screens lie behind these, and the first picture doesn't wait for them.
const Root = lazy(async () => ({ default: (await loadScreens()).Root }));
const AppHosts = lazy(async () => ({ default: (await loadScreens()).AppHosts }));
let screens: ReturnType<typeof fetchScreens> | undefined;

const SCREENS_AGAIN_MS = 1000;
/** Whoever has no font by then sees the word mark in the system's. */
const FONT_WAIT_MS = 3000;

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
      <View style={styles.page}>{fontReady ? <Content /> : <Splash />}</View>
      {!Gallery && <LaunchIntro />}
    </PhoneFrame>
  );
}

function loadScreens() {
  screens ??= fetchScreens();
  return screens;
}

/** In a browser the screens come over the network, which may be gone for a while: the logo stands until then. */
async function fetchScreens() {
  for (;;) {
    try {
      return await import('./Root');
    } catch (error) {
      console.warn('the screens could not be loaded', error);
      await pause(SCREENS_AGAIN_MS);
    }
  }
}

function Content() {
  return (
    <GestureHandlerRootView style={styles.fill}>
      <KeyboardProvider>
        <SafeAreaProvider>
          <ThemeProvider>
            <View style={styles.fill} {...touchProps}>
              <OverlayHost>
                <Suspense fallback={<Splash />}>{Gallery ? <Gallery /> : <Root />}</Suspense>
                <Guarded close={dismissAppAlert}>
                  <AppAlertHost />
                </Guarded>
                <Suspense fallback={null}>{!Gallery && <AppHosts />}</Suspense>
              </OverlayHost>
              <LeavingShield />
            </View>
          </ThemeProvider>
        </SafeAreaProvider>
      </KeyboardProvider>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, page: { flex: 1, backgroundColor: '#0a0b0f' } });
