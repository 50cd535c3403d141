import 'react-native-gesture-handler';
import { registerRootComponent } from 'expo';
import { App } from './src/App';
import { setupBgPush } from './src/lib/push/bgPush';
import { keepErrorLog } from './src/lib/errorLog';

keepErrorLog();
// Also when the system starts the logic for a push alone, without a screen.
setupBgPush();
registerRootComponent(App);
