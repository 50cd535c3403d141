import type { AccountCalls } from './account';
import type { AdminCalls } from './admin';
import type { AuthCalls } from './auth';
import type { CallCalls } from './calls';
import type { CommentCalls } from './comments';
import type { DmCalls } from './dm';
import type { EventCalls } from './events';
import type { FeedCalls } from './feeds';
import type { GroupCalls } from './groups';
import type { KeyCalls } from './keys';
import type { MediaCalls } from './media';
import type { MomentCalls } from './moments';
import type { NoteCalls } from './notes';
import type { NotificationCalls } from './notifications';
import type { PeopleCalls } from './people';
import type { PlaylistCalls } from './playlists';
import type { ReportCalls } from './reports';
import type { RingCalls } from './rings';
import type { ServiceCalls } from './services';
import type { StoryCalls } from './stories';
import type { VoiceCalls } from './voice';

/**
 * Every call of the API: path -> {body, reply}. Bodies are written without the session token, which
 * each call but the sign-in ones carries in its field `token`.
 */
export interface Calls
  extends
    AccountCalls,
    AdminCalls,
    AuthCalls,
    CallCalls,
    CommentCalls,
    DmCalls,
    EventCalls,
    FeedCalls,
    GroupCalls,
    KeyCalls,
    MediaCalls,
    MomentCalls,
    NoteCalls,
    NotificationCalls,
    PeopleCalls,
    PlaylistCalls,
    ReportCalls,
    RingCalls,
    ServiceCalls,
    StoryCalls,
    VoiceCalls {}

export type Path = keyof Calls;
export type Body<P extends Path> = Calls[P]['body'];
export type Reply<P extends Path> = Calls[P]['reply'];

/**
 * The header by which each page or app names itself, in every call and in "/poll": a random text of up to 64
 * letters, digits, "-" and "_", kept for as long as the page is open. Tabs share a session; this tells apart which
 * one is in a call and which one's own changes are no news to it. Without it a page stands for its whole session.
 */
export interface PageHeader {
  'X-Page'?: string;
}

/** A call that answers nothing of interest; the server sends `{}`. */
export type Nothing = Record<string, never>;

/**
 * What is written carries a random id of up to 64 letters, digits, "-" and "_", which every retry keeps. The server
 * answers an id that it knows from the same author with what there is, and tells nobody a second time.
 */
export interface Retried {
  client_id?: string;
}

/**
 * What the caller has from the last time: digests (`shared/digest`) of these lists of the reply, each as the JSON text
 * that came. The reply leaves out those that would be the same again.
 */
export type HeldLists<Name extends string> = Partial<Record<Name, string>>;

/** Where a list goes on; only the server reads meaning into it. */
export type Cursor = string;

/** Which page of a list is asked for, the newest first. */
export interface Place {
  /** Where it begins; null at the newest. */
  before: Cursor | null;
  /** Without one, up to 200 come. */
  limit?: number;
}

/** The body of every reply whose status is outside 200 to 299, with a text fit to show. */
export interface Failure {
  error: string;
}
