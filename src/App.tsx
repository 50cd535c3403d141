import { SafeAreaProvider } from 'react-native-safe-area-context';
import { PhoneFrame } from '#/components/PhoneFrame';
import { Root } from './Root';

export function App() {
  return (
    <SafeAreaProvider>
      <PhoneFrame>
        <Root />
      </PhoneFrame>
    </SafeAreaProvider>
  );
}
