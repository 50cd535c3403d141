import { type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, Pressable, type PressableProps, type View } from 'react-native';
import { pointIn } from '../pointIn';
import { clockText } from '#/lib/clockText';
import { isFromKeys, steppable } from '#/platform/keys';

interface Props extends Pick<PressableProps, 'disabled' | 'hitSlop' | 'onLongPress' | 'style'> {
  /** Played part, 0 to 1. */
  played: number;
  durationSec: number;
  onSeek: (fraction: number) => void;
  /** Decides what a tap does; `seek` goes to the tapped place. */
  onTap?: (event: GestureResponderEvent, seek: () => void) => void;
  /** Plays and pauses: what Space, Enter and a screen reader's press do here, as they have no place in the voice. */
  onToggle: () => void;
  children: ReactNode;
}

const STEP_S = 5;

/** Around a waveform: a tap goes to its place in the voice, keys and screen readers go on and back. */
export function SeekArea({
  played,
  durationSec,
  onSeek,
  onTap,
  onToggle,
  disabled,
  children,
  ...look
}: Props) {
  const area = useRef<View>(null);
  const width = useRef(1);
  const stepBy = (by: number) =>
    onSeek(Math.min(1, Math.max(0, played + (by * STEP_S) / Math.max(1, durationSec))));

  function press(event: GestureResponderEvent) {
    if (isFromKeys(event)) return onToggle();
    const seek = () =>
      void pointIn(area.current, event).then(({ x }) => width.current > 1 && onSeek(x / width.current));
    if (onTap) onTap(event, seek);
    else seek();
  }
  return (
    <Pressable
      ref={area}
      accessibilityRole="adjustable"
      accessibilityLabel="Waveform"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(played * 100)}
      aria-valuetext={clockText(played * durationSec)}
      disabled={disabled}
      onLayout={({ nativeEvent }) => {
        width.current = nativeEvent.layout.width;
      }}
      onPress={press}
      {...(!disabled && steppable(stepBy, onToggle))}
      {...look}
    >
      {children}
    </Pressable>
  );
}
