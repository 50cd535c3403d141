import type { AccountCalls } from './account';
import type { AdminCalls } from './admin';
import type { AuthCalls } from './auth';
import type { CallCalls } from './calls';
import type { DmCalls } from './dm';
import type { GroupCalls } from './groups';
import type { KeyCalls } from './keys';
import type { MomentCalls } from './moments';
import type { NoteCalls } from './notes';
import type { NotificationCalls } from './notifications';
import type { PeopleCalls } from './people';
import type { PlaylistCalls } from './playlists';
import type { ServiceCalls } from './services';
import type { StoryCalls } from './stories';
import type { VoiceCalls } from './voice';

/**
 * Every call of the API: path -> {body, reply}. Bodies are written without the session token, which
 * each call but the sign-in ones carries in its field `token`.
 */
export interface Calls
  extends AccountCalls,
    AdminCalls,
    AuthCalls,
    CallCalls,
    DmCalls,
    GroupCalls,
    KeyCalls,
    MomentCalls,
    NoteCalls,
    NotificationCalls,
    PeopleCalls,
    PlaylistCalls,
    ServiceCalls,
    StoryCalls,
    VoiceCalls {}

export type Path = keyof Calls;
export type Body<P extends Path> = Calls[P]['body'];
export type Reply<P extends Path> = Calls[P]['reply'];

/** A call that answers nothing of interest; the server sends `{}`. */
export type Nothing = Record<string, never>;
