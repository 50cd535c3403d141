import { createContext, isValidElement, useContext, useRef, useState, type ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { haveSameFields, memo } from '#/lib/memo';
import { ONE_VIEW, useCellLayout } from '#/platform/cellLayout';
import { FadeIn } from './FadeIn';

interface Props extends Pick<ViewProps, 'style' | 'onLayout' | 'children'> {
  index: number;
}

/** So many rows a list draws at first. On a large screen or with short messages there is room for more. */
export const FIRST_ROWS = 12;

/** Answers whether the list around has only just opened: rows that it builds again while it is read don't fade. */
export const OpeningContext = createContext((): boolean => false);

/** A list goes through all of its cells whenever it adds a few: those that would be drawn the same are left alone. */
export const ListCell = memo(
  function ListCell({ style, onLayout, index, children, ...rest }: Props) {
    const cell = useRef<View>(null);
    const isOpening = useContext(OpeningContext);
    const [joins] = useState(() => isOpening() && index >= FIRST_ROWS && index < 2 * FIRST_ROWS);
    return (
      <View ref={cell} style={[style, ONE_VIEW]} onLayout={useCellLayout(cell, onLayout, index)} {...rest}>
        {joins ? <FadeIn>{children}</FadeIn> : children}
      </View>
    );
  },
  (before, now) => before.onLayout === now.onLayout && isAlike(before.children, now.children),
);

function isAlike(one: ReactNode, other: ReactNode): boolean {
  if (one === other) return true;
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((each: ReactNode, place) => isAlike(each, other[place]));
  }
  return (
    isValidElement<object>(one) &&
    isValidElement<object>(other) &&
    one.type === other.type &&
    one.key === other.key &&
    haveSameFields(one.props, other.props)
  );
}
