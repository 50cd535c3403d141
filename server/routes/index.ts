import type { Family } from '../core';
import { account } from './account';
import { admin } from './admin';
import { analytics } from './analytics';
import { assistant } from './assistant';
import { auth } from './auth';
import { calls } from './calls';
import { comments } from './comments';
import { deletion } from './deletion';
import { dm } from './dm';
import { feeds } from './feeds';
import { gifs } from './gifs';
import { groups } from './groups';
import { highlights } from './highlights';
import { moments } from './moments';
import { notes } from './notes';
import { notifications } from './notifications';
import { people } from './people';
import { playlists } from './playlists';
import { poll } from './poll';
import { presence } from './presence';
import { publicProfile } from './publicProfile';
import { push } from './push';
import { reports } from './reports';
import { rings } from './rings';
import { services } from './services';
import { stories } from './stories';
import { support } from './support';
import { usage } from './usage';
import { voice } from './voice';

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
