import { Animated, Easing } from 'react-native';
import { restOf } from './playing';

/** How far one story has been played, 0 to 1, for its bar. */
export function createProgress() {
  const bar = new Animated.Value(0);
  let played = 0;
  return {
    bar,
    /** Plays the rest of a story that takes `length` ms in all. Answers the function that stops it where it is. */
    play(length: number, ended: () => void): () => void {
      Animated.timing(bar, {
        toValue: 1,
        duration: restOf(length, played),
        easing: Easing.inOut(Easing.ease),
        useNativeDriver: false,
      }).start(({ finished }) => finished && ended());
      return () =>
        bar.stopAnimation((part) => {
          played = part;
        });
    },
    /** For a video, which tells itself how far it is. */
    show(part: number): void {
      played = part;
      bar.setValue(part);
    },
  };
}
