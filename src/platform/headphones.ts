import { DeviceEventEmitter, NativeModules } from 'react-native';

/** The app's own module; an installed app that is older than this code has none, and never tells. */
const sound = NativeModules.KivoSound as { start(): void } | undefined;
sound?.start();

/**
 * Calls the listener when headphones are pulled out or lost: what plays would go on through the loudspeaker. Answers
 * the function that ends it.
 */
export function onHeadphonesGone(listener: () => void): () => void {
  const subscription = DeviceEventEmitter.addListener('KivoHeadphonesGone', listener);
  return () => subscription.remove();
}
