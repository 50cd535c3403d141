import type { RefObject } from 'react';
import type { View } from 'react-native';

export interface SkipLinkProps {
  /** Where the tabs are. */
  to: RefObject<View | null>;
}

/** Leads the Tab key from the top of a page past all that stands in it; on a phone nobody needs it. */
export function SkipLink(_props: SkipLinkProps) {
  return null;
}
