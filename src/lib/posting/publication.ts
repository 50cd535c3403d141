import { deleteDocument, keepDocument } from '#/platform/files';
import { social } from '#/social';
import { accountInForce, tokenInForce } from '../accountInForce';
import { newClientId } from '../clientId';
import { NoAnswer } from '../insist';
import { PAGE_HEADER } from '../pageName';
import { onServerBack } from '../serverBack';
import { createBus } from '../store';
import { holdUpdates } from '../unsavedWork';
import { forgetBegun } from './begun';
import { givenUp, underWay, type VoiceDraft } from './keptPosts';
import { clearPendingPost } from './pendingPost';

/** One thing that is to become public, such as a comment, over all its tries. */
export interface Sending {
  /** `send` gets the id that every try carries. */
  publish: <Reply>(send: (clientId: string) => Promise<Reply>) => Promise<Reply>;
  /**
   * The author doesn't want it any more: it isn't sent again, and what has been sent without an answer is taken back, if
   * need be later.
   */
  giveUp: () => void;
  /** Asks the server whether a try that it didn't answer has arrived. */
  hasArrived: () => Promise<boolean>;
}

/**
 * The same for a post. Until it is over, it keeps the app from being reloaded; its author hears at the next start what has
 * become of it, and it is given up when its account leaves this phone.
 */
export interface Publication extends Sending {
  /** Copies the recording to where a restart leaves it: if the app ends first, its author can share it again. */
  keepVoice: (voice: VoiceDraft) => Promise<void>;
  /** The post is published, or whatever has become of it is to stay. */
  end: () => void;
  isOver: () => boolean;
}

/** The error with which work on a post ends when it is given up or replaced by another one. */
export const CANCELLED = 'cancelled';

/** The accounts of what is neither published nor given up. */
const unfinished = new Map<Publication, string>();

/** The accounts of voices that an earlier run has left, until the server says what has become of them. */
const left = new Map<object, string>();

/** Whether something would be lost if the account left this phone. */
export const hasUnfinishedPosts = (owner: string) =>
  [...unfinished.values(), ...left.values()].includes(owner);

/** Counts a voice that an earlier run has left as unfinished, until the returned function is called. */
export function noteLeftVoice(owner: string): () => void {
  const voice = {};
  left.set(voice, owner);
  return () => void left.delete(voice);
}

const accountLeft = createBus<[owner: string]>();
export const onAccountLeft = accountLeft.on;

/** The account leaves this phone: what it hasn't published yet is given up. Done when no file is kept for it any more. */
export function forgetPosts(owner: string): Promise<void> {
  for (const [publication, author] of [...unfinished]) if (author === owner) publication.giveUp();
  accountLeft.emit(owner);
  // Whatever became of posts of an earlier run stays as it is.
  void underWay.drop(owner, () => true);
  void clearPendingPost(owner);
  return forgetBegun(owner);
}

/**
 * Begins to send something for the account in force. `mayBeThere`: an earlier run of the app has sent it already and
 * didn't learn what became of it.
 */
export function newSending(clientId: string, mayBeThere = false): Sending {
  const owner = accountInForce.get() ?? '';
  // Once another account is in force, the last token known has to do.
  let token = tokenInForce.get();
  const renewToken = () => {
    if (accountInForce.get() === owner) token = tokenInForce.get();
  };
  let isGivenUp = false;
  return {
    async publish(send) {
      if (isGivenUp) throw new Error(CANCELLED);
      renewToken();
      const mayHaveBeen = mayBeThere;
      mayBeThere = true;
      try {
        const reply = await send(clientId);
        mayBeThere = false;
        return reply;
      } catch (error) {
        mayBeThere = mayHaveBeen || error instanceof NoAnswer;
        throw error;
      }
    },
    giveUp() {
      if (isGivenUp) return;
      isGivenUp = true;
      renewToken();
      if (mayBeThere) void takeBack(owner, token, clientId);
    },
    async hasArrived() {
      if (!mayBeThere || isGivenUp) return false;
      renewToken();
      return token !== null && (await social.postSent(token, clientId)).sent !== null;
    },
  };
}

/**
 * Begins to publish a post of the account in force. `voice`: its recording is kept already, and waits for its author
 * through any reload.
 */
export function newPublication(voice?: VoiceDraft): Publication {
  const clientId = newClientId();
  const owner = accountInForce.get() ?? '';
  const sending = newSending(clientId);
  const allowUpdates = voice ? () => undefined : holdUpdates();
  const publication: Publication = {
    async publish(send) {
      if (publication.isOver()) throw new Error(CANCELLED);
      return sending.publish(send);
    },
    async keepVoice(draft) {
      const uri = owner && (await keepDocument(draft.uri, `voice_${clientId}`).catch(() => ''));
      if (!uri || (await underWay.keepVoice(owner, clientId, { ...draft, uri }))) return;
      await deleteDocument(uri).catch(() => undefined);
    },
    end() {
      if (!unfinished.delete(publication)) return;
      allowUpdates();
      void underWay.drop(owner, ({ client_id }) => client_id === clientId);
    },
    giveUp() {
      if (publication.isOver()) return;
      sending.giveUp();
      publication.end();
    },
    isOver: () => !unfinished.has(publication),
    hasArrived: sending.hasArrived,
  };
  unfinished.set(publication, owner);
  const page = PAGE_HEADER['X-Page'];
  if (owner) void underWay.add(owner, { client_id: clientId, at: Date.now(), page, voice });
  return publication;
}

/**
 * Takes back what the account has given up without reaching the server, also in an earlier run of the app. Fails only
 * if the server didn't answer: what it refuses once would be refused again. `send` reaches the account's own server.
 */
export async function takeBackGivenUp(userId: string, token: string, send?: TakeBack): Promise<void> {
  const held = await givenUp.of(userId);
  const tries = await Promise.allSettled(
    held.map(({ client_id }) => takeBackOne(userId, token, client_id, send)),
  );
  for (const each of tries)
    if (each.status === 'rejected' && each.reason instanceof NoAnswer) throw each.reason;
}

/** Does so now and whenever the server is back. Answers the function that ends it. */
export function followGivenUp(userId: string, getToken: () => string): () => void {
  const send = () => void takeBackGivenUp(userId, getToken()).catch(() => undefined);
  send();
  return onServerBack(send);
}

/** The server hears of it with the account's log-out, or once it is in force again. */
export const takeBackLater = (owner: string, client_id: string) =>
  givenUp.add(owner, { client_id, at: Date.now() });

async function takeBack(owner: string, token: string | null, client_id: string): Promise<void> {
  await takeBackLater(owner, client_id);
  if (token) await takeBackOne(owner, token, client_id).catch(() => undefined);
}

type TakeBack = (token: string, clientId: string) => Promise<unknown>;

async function takeBackOne(
  owner: string,
  token: string,
  clientId: string,
  send: TakeBack = social.takeBack,
): Promise<void> {
  await send(token, clientId);
  await givenUp.drop(owner, ({ client_id }) => client_id === clientId);
}
