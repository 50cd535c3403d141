import { lazy, Suspense } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AvatarCropHost } from './components/media/AvatarCropper';
import { AppAlertHost } from './components/overlay/AppAlertHost';
import { Guarded } from './components/overlay/Guarded';
import { NextTapShield } from './components/overlay/NextTapShield';
import { OverlayHost } from './components/overlay/OverlayHost';
import { ThemeProvider } from './components/theme';
import { closeAdminActions } from './lib/adminSession';
import { dismissAppAlert } from './lib/appAlert';
import { cropRequest } from './lib/pictures/avatarCropper';
import { isUnmeant } from './lib/secondTap';
import { touchProps } from './lib/touchAnchor';
import { KeyboardProvider } from './platform/keyboardProvider';
import { galleryPage } from './platform/page';
import { touchStarts } from './platform/touchStarts';
import { Root } from './Root';
import { Splash } from './screens/intro/Splash';
import { AdminActionsHost } from './screens/moderation/AdminActionsHost';
import { RestrictionPopup } from './screens/moderation/RestrictionPopup';

// The bundler leaves the gallery out of builds without this setting.
const Gallery =
  process.env.EXPO_PUBLIC_GALLERY === '1' && galleryPage() !== null
    ? lazy(() => import('./gallery/Gallery').then((it) => ({ default: it.Gallery })))
    : null;

const unmeantProps = touchStarts(isUnmeant);

/** The app's pages, with what any of them may ask for and lies over all. */
export function Screens() {
  return (
    <GestureHandlerRootView style={styles.fill}>
      <KeyboardProvider>
        <SafeAreaProvider>
          <ThemeProvider>
            <View style={styles.fill} {...touchProps} {...unmeantProps}>
              <OverlayHost>
                <Suspense fallback={<Splash />}>{Gallery ? <Gallery /> : <Root />}</Suspense>
                <Guarded close={dismissAppAlert}>
                  <AppAlertHost />
                </Guarded>
                <Guarded close={closeAdminActions}>
                  <AdminActionsHost />
                </Guarded>
                {!Gallery && (
                  <Guarded close={() => cropRequest.get()?.answer(null)}>
                    <AvatarCropHost />
                  </Guarded>
                )}
                <Guarded>
                  <RestrictionPopup />
                </Guarded>
              </OverlayHost>
              <NextTapShield />
            </View>
          </ThemeProvider>
        </SafeAreaProvider>
      </KeyboardProvider>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
