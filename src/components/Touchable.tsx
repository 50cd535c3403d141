import { useState, type ComponentProps, type ReactNode } from 'react';
import { Pressable, type Insets } from 'react-native';
import { createDoubleTap, tappedAt } from '#/lib/doubleTap';
import { shieldNextTap } from '#/lib/nextTap';
import { keepSecondTap } from '#/lib/secondTap';
import { Reach } from './Reach';

export interface TouchableProps extends Omit<
  ComponentProps<typeof Pressable>,
  'children' | 'hitSlop' | 'accessibilityLabel'
> {
  /** What it does, for those who can't see it. Not needed where its own text says it. */
  label?: string;
  /** How far around it takes touches as well. */
  reach?: number | Insets;
  /** 1 where it shows a press in a way of its own. */
  pressedOpacity?: number;
  /** It stays where it is, and the second tap of a double tap would take back what the first did: that one is left out. */
  once?: boolean;
  /** Something else stands in its place once it is pressed: the second tap of a double tap presses nothing there. */
  givesWay?: boolean;
  /** It lies around a menu or sheet: the second tap presses nothing beneath, but a list there scrolls as soon as it has gone. */
  around?: boolean;
  children?: ReactNode;
}

/** Whatever is tapped: a button, unless `accessibilityRole` says otherwise. */
export function Touchable({
  label,
  reach,
  pressedOpacity = 0.6,
  once = false,
  givesWay = false,
  around = false,
  style,
  onPress,
  children,
  ...props
}: TouchableProps) {
  const [isDoubleTap] = useState(createDoubleTap);
  const press: typeof onPress = (event) => {
    if (once && isDoubleTap(tappedAt(event))) return;
    if (givesWay) shieldNextTap();
    if (around) keepSecondTap();
    onPress?.(event);
  };
  return (
    <Pressable
      accessibilityRole="button"
      // What Android calls selected is a pressed button in a browser.
      aria-pressed={props.accessibilityRole ? undefined : props['aria-selected']}
      accessibilityLabel={label}
      hitSlop={reach}
      style={(state) => [
        typeof style === 'function' ? style(state) : style,
        state.pressed && pressedOpacity < 1 && { opacity: pressedOpacity },
      ]}
      onPress={once || givesWay || around ? press : onPress}
      {...props}
    >
      {!!reach && <Reach around={reach} />}
      {children}
    </Pressable>
  );
}
