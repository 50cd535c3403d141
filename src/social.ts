import { admin } from './api/admin';
import { calls } from './api/calls';
import { dm } from './api/dm';
import { groups } from './api/groups';
import { moments } from './api/moments';
import { notes } from './api/notes';
import { people } from './api/people';
import { playlists } from './api/playlists';
import { pemmoChatStream } from './api/pemmoStream';
import { reports } from './api/reports';
import { services } from './api/services';
import { stories } from './api/stories';
import { voice } from './api/voice';

export { pemmoChatStream } from './api/pemmoStream';
export { toPostView, type PostView } from './api/postView';
export { notifyAuthExpired, post, setAuthExpiredHandler } from './api/request';

/** The API by name: each method takes the session token first and answers what the server replies. */
export const social = {
  ...voice,
  ...playlists,
  ...stories,
  ...moments,
  ...dm,
  ...groups,
  ...notes,
  ...people,
  ...calls,
  ...services,
  ...reports,
  ...admin,
  pemmoChatStream,
};
