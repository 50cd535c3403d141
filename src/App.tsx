import { lazy, Suspense } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { PhoneFrame } from '#/components/PhoneFrame';
import { galleryPage } from '#/platform/page';
import { Root } from './Root';

// The bundler leaves the gallery out of builds without this setting.
const Gallery =
  process.env.EXPO_PUBLIC_GALLERY === '1'
    ? lazy(() => import('./gallery/Gallery').then((it) => ({ default: it.Gallery })))
    : null;

export function App() {
  return (
    <SafeAreaProvider>
      <PhoneFrame>
        {Gallery && galleryPage() !== null ? (
          <Suspense>
            <Gallery />
          </Suspense>
        ) : (
          <Root />
        )}
      </PhoneFrame>
    </SafeAreaProvider>
  );
}
