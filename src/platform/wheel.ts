import type { ViewProps } from 'react-native';

/** For a view that answers a mouse's wheel itself; `turned` says that Shift is held. Phones have none. */
export function onWheel(_roll: (by: number, turned: boolean) => void): ViewProps {
  return {};
}
