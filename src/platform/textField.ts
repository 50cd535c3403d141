import type { TextStyle } from 'react-native';

/** Lets a field of several lines grow with its text, as the phone's does by itself. */
export const GROWING: TextStyle = {};
