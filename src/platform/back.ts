import { BackHandler } from 'react-native';
import { addBackListener, pressBack, type BackListener } from './backStack';

let wired = false;

/**
 * Everything that back can close listens here, and the newest listener is asked first. A press that nobody
 * takes leaves the app.
 */
export function onBack(listener: BackListener): () => void {
  if (!wired) BackHandler.addEventListener('hardwareBackPress', pressBack);
  wired = true;
  return addBackListener(listener);
}
