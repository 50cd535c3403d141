import type { Nothing, Retried } from './index';
import type { Named, UserSummary } from './user';

/** A short text or voice clip above the chat list, one a person. */
export interface UserNote {
  id: string;
  kind: 'text' | 'voice';
  text: string;
  /** A plain upload, unlike chat media. */
  media_id: string | null;
  duration_s: number;
  /** A note scene, or the key of a colour gradient. */
  bg: string | null;
  font: string | null;
  author: UserSummary;
  liked: boolean;
}

export interface NotesFeed {
  mine: UserNote | null;
  friends: UserNote[];
}

export interface NoteCalls {
  '/notes/feed': { body: object; reply: NotesFeed };
  '/notes/set': {
    body: Retried &
      Pick<UserNote, 'kind' | 'text' | 'media_id' | 'duration_s' | 'bg' | 'font'> & {
        /** The `client_id` of notes that may still be on their way: none of them takes the place of this one. */
        earlier?: string[];
      };
    reply: Nothing;
  };
  /** Whatever note there is, unless one of these ids says which is meant. */
  '/notes/clear': { body: Retried & { note_id?: string }; reply: Nothing };
  /** Whatever note the person has, unless the id says which is meant. */
  '/notes/like': { body: Named & { on: boolean; note_id?: string }; reply: Nothing };
}
