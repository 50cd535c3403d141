import type { RefObject } from 'react';
import type { Text } from 'react-native';

export interface CentredCut {
  ref: RefObject<Text | null>;
  text: string;
}

/** What to show of a centred text that its lines may cut: a phone centres the last one with its dots. */
export function useCentredCut(text: string): CentredCut {
  return { ref: NOWHERE, text };
}

const NOWHERE: CentredCut['ref'] = { current: null };
