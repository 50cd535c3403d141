import type { Family } from './core';
import { account } from './people/privacy';
import { admin } from './admin';
import { analytics } from './posts/insights';
import { assistant } from './chat/assistant';
import { auth } from './auth';
import { calls } from './calls';
import { comments } from './comments';
import { deletion } from './auth/deletion';
import { dm } from './chat/direct';
import { feeds } from './posts/feeds';
import { gifs } from './gifs';
import { groups } from './chat/groups';
import { highlights } from './stories/highlights';
import { moments } from './moments';
import { notes } from './chat/notes';
import { notifications } from './people/notifications';
import { people } from './people';
import { playlists } from './posts/playlists';
import { poll } from './poll';
import { presence } from './people/online';
import { publicProfile } from './people/publicProfile';
import { push } from './devices/pushService';
import { reports } from './admin/reporting';
import { rings } from './people/rings';
import { services } from './devices/services';
import { stories } from './stories';
import { support } from './admin/support';
import { usage } from './devices/usage';
import { voice } from './posts';

/** Every family of calls. Each brings its own tables and routes. */
export const FAMILIES: Family[] = [
  auth,
  account,
  deletion,
  people,
  publicProfile,
  presence,
  poll,
  notifications,
  rings,
  dm,
  groups,
  notes,
  calls,
  push,
  usage,
  assistant,
  services,
  voice,
  feeds,
  playlists,
  comments,
  analytics,
  stories,
  highlights,
  moments,
  gifs,
  reports,
  support,
  admin,
];
