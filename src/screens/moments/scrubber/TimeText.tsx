import { useImperativeHandle, useState, type Ref } from 'react';
import { Text, type StyleProp, type TextStyle } from 'react-native';
import { playTime } from './barPattern';

export interface TimeHandle {
  set: (seconds: number) => void;
}

interface Props {
  ref?: Ref<TimeHandle>;
  /** Seconds. Read when the label first shows. */
  initial?: number;
  style?: StyleProp<TextStyle>;
}

/** A time that playback sets without drawing anything else anew; it draws itself once a second. */
export function TimeText({ ref, initial = 0, style }: Props) {
  const [seconds, setSeconds] = useState(initial);
  useImperativeHandle(ref, () => ({ set: (now) => setSeconds(Math.floor(now || 0)) }), []);
  return <Text style={[{ fontVariant: ['tabular-nums'] }, style]}>{playTime(seconds)}</Text>;
}
