import { admin } from './admin';
import { reports } from './admin/reporting';
import { support } from './admin/support';
import { auth } from './auth';
import { deletion } from './auth/deletion';
import { calls } from './calls';
import { assistant } from './chat/assistant';
import { dm } from './chat/direct';
import { groups } from './chat/groups';
import { notes } from './chat/notes';
import { comments } from './comments';
import type { Family } from './core';
import { push } from './devices/pushService';
import { services } from './devices/services';
import { usage } from './devices/usage';
import { gifs } from './gifs';
import { moments } from './moments';
import { people } from './people';
import { notifications } from './people/notifications';
import { presence } from './people/presenceRoutes';
import { privacy } from './people/privacy';
import { publicProfile } from './people/publicProfile';
import { rings } from './people/rings';
import { poll } from './poll';
import { voice } from './posts';
import { analytics } from './posts/analytics';
import { feeds } from './posts/feeds';
import { missed } from './posts/missed';
import { playlists } from './posts/playlists';
import { stories } from './stories';
import { highlights } from './stories/highlights';
import { takenBack } from './takenBack';

/** Every family of calls. Each brings its own tables and routes. */
export const FAMILIES: Family[] = [
  auth,
  privacy,
  deletion,
  people,
  publicProfile,
  presence,
  poll,
  missed,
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
  stories,
  highlights,
  moments,
  analytics,
  takenBack,
  gifs,
  reports,
  support,
  admin,
];
