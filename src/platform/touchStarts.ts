import { TextInput, type GestureResponderEvent, type ViewProps } from 'react-native';

export interface TouchStart {
  x: number;
  y: number;
  /** In ms, by the clock of all touches. */
  at: number;
}

/** Spread on the app's root view: what `isKept` says yes to presses nothing in it. Lists scroll all the same. */
export function touchStarts(isKept: (touch: TouchStart) => boolean): ViewProps {
  let kept = false;
  let touched: unknown;
  function keepAway(event: GestureResponderEvent): boolean {
    if (kept) event.stopPropagation();
    return false;
  }
  return {
    onStartShouldSetResponderCapture(event) {
      const { pageX, pageY, timestamp, target } = event.nativeEvent;
      kept = isKept({ x: pageX, y: pageY, at: timestamp });
      touched = target;
      return keepAway(event);
    },
    onMoveShouldSetResponderCapture: keepAway,
    // Android gives a tapped field the cursor by itself.
    onFocus({ nativeEvent }) {
      if (!kept || nativeEvent.target !== touched) return;
      touched = null;
      TextInput.State.currentlyFocusedInput()?.blur();
    },
  };
}
