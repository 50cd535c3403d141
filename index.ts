import { registerRootComponent } from 'expo';
import { App } from './src/App';
import { setupBgPush } from './src/lib/push/bgTask';
import { keepErrorLog } from './src/lib/errorLog';

keepErrorLog();
// Also when the system starts the logic for a push alone, without a screen. What it takes is loaded when one comes;
// a browser, where none does, isn't given it.
if (process.env.EXPO_OS !== 'web') {
  setupBgPush(async (input) => (await import('./src/lib/push/bgPush')).runBgPush(input));
}
registerRootComponent(App);
