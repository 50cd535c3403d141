import type { ReactNode } from 'react';

/** The browser needs none, and the library behind the phone's would delay the first picture. */
export const KeyboardProvider = ({ children }: { children: ReactNode }): ReactNode => children;
