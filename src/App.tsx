import { lazy, Suspense } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { KeyboardProvider } from 'react-native-keyboard-controller';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AppAlertHost } from '#/components/overlay/AppAlertHost';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { PhoneFrame } from '#/components/PhoneFrame';
import { ThemeProvider } from '#/components/theme';
import { touchProps } from '#/lib/touchAnchor';
import { galleryPage } from '#/platform/page';
import { Root } from './Root';

// The bundler leaves the gallery out of builds without this setting.
const Gallery =
  process.env.EXPO_PUBLIC_GALLERY === '1'
    ? lazy(() => import('./gallery/Gallery').then((it) => ({ default: it.Gallery })))
    : null;

export function App() {
  return (
    <GestureHandlerRootView style={styles.fill}>
      <KeyboardProvider>
        <SafeAreaProvider>
          <PhoneFrame>
            <ThemeProvider>
              <View style={styles.fill} {...touchProps}>
                <OverlayHost>
                  {Gallery && galleryPage() !== null ? (
                    <Suspense>
                      <Gallery />
                    </Suspense>
                  ) : (
                    <Root />
                  )}
                  <AppAlertHost />
                </OverlayHost>
              </View>
            </ThemeProvider>
          </PhoneFrame>
        </SafeAreaProvider>
      </KeyboardProvider>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
