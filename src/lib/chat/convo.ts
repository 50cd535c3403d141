import type { Person } from '../person';

/** The open conversation. */
export interface Convo {
  /** null until the conversation has loaded. */
  thread_id: string | null;
  user: Person;
  fromProfile?: true;
  block?: 'me' | 'them' | null;
}
