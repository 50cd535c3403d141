/** "undetermined": the person was never asked, so asking shows the system's question. */
export type Permission = 'granted' | 'denied' | 'undetermined';
