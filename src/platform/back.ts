import { BackHandler } from 'react-native';
import { addBackListener, pressBack, type BackListener, type BackPlace } from './backStack';

let wired = false;

/**
 * Everything that back can close listens here, and the innermost is asked first. A press that nobody takes
 * leaves the app.
 */
export function onBack(listener: BackListener, place?: BackPlace): () => void {
  if (!wired) BackHandler.addEventListener('hardwareBackPress', pressBack);
  wired = true;
  return addBackListener(listener, place);
}
