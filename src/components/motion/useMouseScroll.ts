import type { RefObject } from 'react';
import type { ScrollView } from 'react-native';

/** Lets a mouse pull a sideways strip along. Fingers need no help. */
export function useMouseScroll(_strip: RefObject<ScrollView | null>): void {}
