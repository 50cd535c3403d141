import { isValidElement, useRef, type ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { haveSameFields, memo } from '#/lib/memo';
import { useCellLayout } from '#/platform/cellLayout';

type Props = Pick<ViewProps, 'style' | 'onLayout' | 'children'>;

/** A list goes through all of its cells whenever it adds a few: those that would be drawn the same are left alone. */
export const ListCell = memo(
  function ListCell({ style, onLayout, ...rest }: Props) {
    const cell = useRef<View>(null);
    return <View ref={cell} {...useCellLayout(cell, style, onLayout)} {...rest} />;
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
