// eslint-disable-next-line no-restricted-imports -- the one place that may
import { memo as reactMemo, type FunctionComponent, type NamedExoticComponent } from 'react';

/**
 * React's `memo`, told how to compare. Without that React 19.2 takes a shortcut in which functions made by
 * `useEffectEvent` keep the values of the component's first drawing.
 */
export function memo<Props extends object>(
  component: FunctionComponent<Props>,
  isSame: (before: Props, after: Props) => boolean = haveSameFields,
): NamedExoticComponent<Props> {
  return reactMemo(component, isSame);
}

export function haveSameFields<Props extends object>(before: Props, after: Props): boolean {
  const names = Object.keys(before) as (keyof Props)[];
  return (
    names.length === Object.keys(after).length &&
    names.every((name) => Object.hasOwn(after, name) && Object.is(before[name], after[name]))
  );
}
