import type { DmMessage } from '#/contract/chat';
import { uploadChatMedia } from '#/crypto/chatMedia';
import { NoAnswer } from '#/lib/insist';
import { activity } from '#/platform/appState';
import { pageReturn } from '#/platform/page';
import { cutText } from '#/shared/cutText';
import { written } from '#/shared/written';
import { newClientId } from '../../clientId';
import { errorText } from '../../errorText';
import { isWithin } from '../../isWithin';
import { createQueue } from '../../queue';
import { showToast } from '../../toastBus';
import { chatList } from '../list/chatList';
import type { OwnMessage, Sent, Uploaded } from './adapter';
import { asideOf, endAside } from './aside';
import {
  change,
  changeRow,
  draw,
  giveUp,
  ownOf,
  patchHead,
  setReturned,
  setRows,
  takeReturned,
  takeRevoked,
  takeOff,
  writeCache,
  type ChatCore,
} from './core';
import { addRows, ownRow } from './merge';
import { addressOf, dropOwn, goesOnFor, keepFile, ownMessages, putOwn, waitingIn } from './outbox';
import { tellAuthor } from './tell';
import type { SharedPost } from './types';

const PROGRESS_EVERY_MS = 300;
const NEW_LINE_MS = 3_000;
/** Whoever shares a post again later than that means another message. */
const SAME_SHARE_MS = 600_000;
const NOT_SENT = "Couldn't send";
const FILE_NOT_SENT = "Couldn't send that";

/** Brings own messages to the server, whether the chat is open or not. */
export function createSending<Head>(core: ChatCore<Head>, reload: () => Promise<void>) {
  const { adapter } = core;
  const { rules } = adapter;
  const inTurn = createQueue();
  let retry: ReturnType<typeof setTimeout> | undefined;
  let givingUp: ReturnType<typeof setTimeout> | undefined;
  let stopped = false;
  /** By message: how often the server said no. */
  const refusals = new Map<string, number>();
  /** By post and words: the own message of a share that failed, and when its user was told so, in ms. */
  const failedShares = new Map<string, { id: string; at: number }>();

  const find = (id: string) => ownOf(core).find((own) => own.id === id);

  function newOwn(fields: Pick<OwnMessage, 'kind'> & Partial<OwnMessage>): OwnMessage {
    return {
      id: adapter.newId(),
      client_id: newClientId(),
      text: '',
      created_at: Date.now() / 1000,
      reply: null,
      state: 'sending',
      ...fields,
    };
  }

  /** Shows an own message. With `fly` its bubble comes from the composer first. */
  function land(own: OwnMessage, fly: boolean): void {
    if (fly) takeOff(core, own.id);
    putOwn(adapter.key, own);
    draw(core);
  }

  function sendText(typed: string, fly: boolean): void {
    if (!written(typed)) return;
    const { replyTo } = core.shown.get();
    // A text that came back in the moment of the tap isn't part of what is sent, and stays in the field.
    const isWhole = core.typed.trim() === typed.trim();
    const givenUp = core.revoked.size;
    const { back, rest } = isWhole ? takeReturned(core, core.typed) : { back: [], rest: typed };
    core.typed = '';
    if (core.returned.length > 0) setReturned(core, core.returned);
    change(core, { replyTo: null, status: '' });
    const text = cutText(written(rest), rules.textUnits);
    // Each text that came back may have arrived, with only its answer lost: they stay messages of their own.
    const all = back.map((own) => newOwn({ kind: 'text', text: own.text, client_id: own.client_id }));
    if (text) all.push(newOwn({ kind: 'text', text }));
    all.forEach((own, index) => {
      // An answer stands below what came back.
      land({ ...own, reply: index === all.length - 1 ? replyTo : null }, fly);
      queueText(own.id, Date.now());
    });
    for (const own of back) dropOwn(adapter.key, own);
    // The server may have the ones that were given up.
    if (core.revoked.size > givenUp) void reload();
  }

  function queueText(id: string, tappedAt = 0): void {
    if (core.inFlight.has(id)) return;
    core.inFlight.add(id);
    void inTurn(async () => {
      const startedAt = Date.now();
      const done = deliver(id).then((sent) => {
        const { seal = 0, post = 0 } = sent?.timing ?? {};
        const steps = { queue: startedAt - tappedAt, seal, post, total: Date.now() - tappedAt };
        if (sent && tappedAt > 0) adapter.report?.('text', steps);
      });
      if (await within(done, rules.textTimeout)) return;
      mark(id, 'failed');
      // Perhaps only the connection hangs: on a new one this text still comes before those written after it.
      if (!adapter.isHeld?.(core.shown.get().head)) await within(deliver(id), NEW_LINE_MS);
    });
  }

  /**
   * Sends it once and says how that ended. The message stays in flight until the request itself is over. `tell` gets a
   * failure and answers whether the author learns of it there.
   */
  async function deliver(id: string, tell?: (error: unknown) => boolean): Promise<Sent<Head> | null> {
    const startedAt = Date.now();
    core.inFlight.add(id);
    try {
      const own = find(id);
      if (!own || stopped) return null;
      if (own.file && !core.uploads.has(id)) core.uploads.set(id, await upload(own));
      const uploadedAt = Date.now();
      if (stopped || core.revoked.has(own.client_id)) return null;
      const sent = await adapter.send(own, core.uploads.get(id), core.shown.get().head);
      if (stopped) return null;
      settle(own, sent);
      if (own.file) {
        const now = Date.now();
        const steps = { upload: uploadedAt - startedAt, send: now - uploadedAt, total: now - startedAt };
        const kb = Math.round((own.file.fileSize ?? 0) / 1024);
        adapter.report?.(
          own.kind,
          own.kind === 'voice' ? { ...steps, secs: own.duration_s } : { ...steps, kb },
        );
      }
      return sent;
    } catch (error) {
      const back = pageReturn();
      if (back) {
        // The browser has ended the request, whatever the server made of it.
        await back;
        return await deliver(id, tell);
      }
      const own = find(id);
      const isTold = tell?.(error) ?? false;
      if (own && !stopped) fail(own, error, isTold);
      return null;
    } finally {
      core.inFlight.delete(id);
      retryLater();
    }
  }

  async function upload(own: OwnMessage): Promise<Uploaded> {
    const uri = await addressOf(own);
    const { mimeType, type, fileSize } = own.file ?? {};
    // It may have been given up while its file was read.
    if (!own.file?.uri && find(own.id)) putOwn(adapter.key, { ...own, file: { ...own.file, uri } });
    let toldAt = 0;
    const asset = { uri, mimeType, type, fileSize };
    const { media_id, media_secret } = await uploadChatMedia(adapter.token, asset, (part) => {
      const isDue = part >= 1 || Date.now() - toldAt >= PROGRESS_EVERY_MS;
      const percent = Math.round(part * 100);
      if (!isDue || core.uploadPct.get(own.id) === percent) return;
      toldAt = Date.now();
      core.uploadPct.set(own.id, percent);
      draw(core);
    });
    return { media_id, media_secret };
  }

  function settle(own: OwnMessage, { message, head }: Sent<Head>): void {
    // A load or a later try may have confirmed it first, and what has become of it since is newer than this answer.
    const isKnown = core.keys.get(message.id) === own.id;
    if (!isKnown) patchHead(core, head);
    confirm(find(own.id) ?? own, message, isKnown);
    takeRevoked(core, { ...message, client_id: own.client_id });
    draw(core);
    writeCache(core);
    const id = adapter.listId(core.shown.get().head);
    const { chats, requests, groups } = chatList(adapter.token).get();
    const isListed =
      [...chats, ...requests].some((row) => row.thread_id === id) ||
      groups.some((row) => row.group_id === id);
    if (!isListed || message.kind !== 'text') void chatList(adapter.token).loadSoon();
  }

  /** The server's row takes the place of the own one, under the same key. */
  function confirm(own: OwnMessage, message: DmMessage, isKnown: boolean): void {
    const { localUri, note_reply } = ownRow(own);
    const flownAt = core.flights.get(own.id);
    const local = {
      _key: own.id,
      ...(localUri && { localUri }),
      ...(flownAt && { flownAt }),
      ...(note_reply && { note_reply }),
    };
    core.keys.set(message.id, own.id);
    core.uploads.delete(own.id);
    core.uploadPct.delete(own.id);
    dropOwn(adapter.key, own);
    if (core.rows.some(({ id }) => id === message.id)) return changeRow(core, message.id, local);
    if (isKnown) return;
    core.cameAt.set(message.id, Date.now());
    setRows(core, addRows(core.rows, [{ ...message, ...local }]));
  }

  /** `isTold`: its author learns of it where they sent it from. */
  function fail(own: OwnMessage, error: unknown, isTold: boolean): void {
    core.uploadPct.delete(own.id);
    const refusal = adapter.refused?.(error);
    patchHead(core, refusal?.head);
    if (!(error instanceof NoAnswer)) refusals.set(own.id, (refusals.get(own.id) ?? 0) + 1);
    if (own.note_reply && !(error instanceof NoAnswer)) return endAnswer(own, error, isTold);
    if (refusal?.drops && !isFile(own)) {
      const isSeen = core.opens > 0 && !core.covered && activity() === 'active';
      if (isTold || isSeen) {
        dropOwn(adapter.key, own);
        return draw(core);
      }
      if (refusals.get(own.id) === 1) void tellUnseen(own.id);
    }
    // The next connection or start tries again.
    if (own.state === 'left' && error instanceof NoAnswer && goesOnFor(own) > 0) return;
    if (rules.failed === 'returns')
      change(core, { status: errorText(error, own.kind === 'text' ? NOT_SENT : FILE_NOT_SENT) });
    letWait(own);
  }

  /** An answer to a note is refused. If its author doesn't see that there, it waits in the chat for their tap. */
  function endAnswer(own: OwnMessage, error: unknown, isTold: boolean): void {
    if (isTold) dropOwn(adapter.key, own);
    else {
      putOwn(adapter.key, { ...own, state: 'failed', byHand: true });
      const about = (chat: string) => `${NOT_SENT} your reply to ${chat}. ${errorText(error)}`;
      tellAuthor(core, about, () => find(own.id)?.byHand === true);
    }
    draw(core);
  }

  /** It isn't sent: a text of two is marked and goes again, all else waits for its author. */
  function letWait(own: OwnMessage): void {
    // A file stays in the list: a recording or a photo that was just taken is nowhere else.
    if (rules.failed === 'stays' || isFile(own)) {
      mark(own.id, 'failed');
      if (isFile(own)) void tellUnseen(own.id);
      return;
    }
    const back: OwnMessage = { ...own, state: 'returned' };
    putOwn(adapter.key, back);
    draw(core);
    setReturned(core, [...core.returned, back]);
    void tellUnseen(own.id);
  }

  /** A file that failed waits for a tap, and a text in the field. If their chat isn't open, a toast tells of it. */
  async function tellUnseen(id: string): Promise<void> {
    // Perhaps only the answer was lost.
    await reload();
    const waits = () => {
      const own = ownMessages(adapter.key).find((each) => each.id === id);
      return core.opens === 0 && own !== undefined && own.state !== 'sending';
    };
    tellAuthor(core, (chat) => `${FILE_NOT_SENT} to ${chat}`, waits);
  }

  function mark(id: string, state: OwnMessage['state']): void {
    const own = find(id);
    if (!own || own.state === state) return;
    putOwn(adapter.key, { ...own, state });
    draw(core);
    retryLater();
  }

  /** Failed texts go again by themselves, one at a time: the oldest first, but none holds others up for ever. */
  function retryLater(): void {
    const waits = () =>
      ownOf(core).filter(
        (own) => own.state === 'failed' && !own.byHand && !isFile(own) && !core.inFlight.has(own.id),
      );
    if (retry || stopped || rules.retryEvery === 0 || waits().length === 0) return;
    retry = setTimeout(async () => {
      // What never reached the server stays given up: it isn't looked for with every try.
      await recall({ onlyNew: true });
      retry = undefined;
      if (stopped) return;
      const refused = ({ id }: OwnMessage) => refusals.get(id) ?? 0;
      const [next] = waits().sort((a, b) => refused(a) - refused(b));
      if (next && !adapter.isHeld?.(core.shown.get().head)) queueText(next.id);
      retryLater();
    }, rules.retryEvery);
  }

  /** Files of one pick go one after another, beside the texts or among them. */
  async function sendFiles(
    files: Pick<OwnMessage, 'kind' | 'file' | 'duration_s' | 'alb'>[],
    fly: boolean,
  ): Promise<void> {
    const { replyTo } = core.shown.get();
    const quote = rules.filesQuote ? replyTo : null;
    if (quote) change(core, { replyTo: null });
    const all = files.map((file, index) => newOwn({ ...file, reply: index === 0 ? quote : null }));
    for (const own of all) {
      land(own, fly && all.length === 1);
      void keepFile(adapter.key, own.id);
    }
    for (const { id } of all) await sendFile(id, rules.picksInTurn && all.length > 1);
  }

  const sendFile = (id: string, queued: boolean): Promise<unknown> =>
    queued ? inTurn(() => deliver(id)) : deliver(id);

  async function sendVoice(
    recording: { seconds: number; file: Promise<{ uri: string; mimeType: string }> },
    fly: boolean,
  ): Promise<void> {
    const { replyTo } = core.shown.get();
    const quote = rules.filesQuote ? replyTo : null;
    change(core, { status: '', ...(quote && { replyTo: null }) });
    const own = newOwn({
      kind: 'voice',
      duration_s: Math.min(Math.max(recording.seconds, 1), 300),
      reply: quote,
    });
    land(own, fly);
    try {
      const { uri, mimeType } = await recording.file;
      if (!find(own.id)) return;
      putOwn(adapter.key, { ...own, file: { uri, mimeType, type: 'audio' } });
    } catch (error) {
      // Without a file there is nothing to try again.
      dropOwn(adapter.key, own);
      showToast(errorText(error, FILE_NOT_SENT));
      return draw(core);
    }
    void keepFile(adapter.key, own.id);
    draw(core);
    await sendFile(own.id, false);
  }

  /**
   * Resolves when the server has it. When it fails, the row stays and goes again by itself: the same post with the same
   * words is the same message then.
   */
  async function share({ text: typed = '', isWatched, ...shared }: SharedPost): Promise<void> {
    const text = cutText(written(typed), rules.textUnits);
    const what = `${shared.post_id ?? ''} ${text}`;
    const before = failedShares.get(what);
    const known = before && isWithin(SAME_SHARE_MS, before.at) ? before.id : '';
    const { note_reply } = shared;
    const isSameAnswer = (own: OwnMessage) =>
      own.text === text && own.note_reply?.t === note_reply?.t && own.note_reply?.k === note_reply?.k;
    // An answer to a note that is still on its way looks as if it had never been sent once its popup is opened again.
    const waiting = note_reply ? ownOf(core).find(isSameAnswer) : find(known);
    const arrived = !waiting && core.rows.find(({ _key }) => _key === known);
    if (arrived && !arrived.unsent && !core.hidden.has(arrived.id)) return void failedShares.delete(what);
    const own = waiting ?? newOwn({ ...shared, text });
    if (!waiting) land(own, false);
    else if (own.byHand) putOwn(adapter.key, { ...own, byHand: undefined });
    let failure: unknown = new Error(NOT_SENT);
    const sent = await deliver(own.id, (error) => {
      failure = error;
      return isWatched?.() ?? true;
    });
    // A load or another try may have confirmed it meanwhile.
    const isThere = core.rows.some(({ _key }) => _key === own.id);
    if (sent || isThere) return void failedShares.delete(what);
    // Whoever answers a note once more has more to say.
    if (!own.note_reply) failedShares.set(what, { id: own.id, at: Date.now() });
    throw failure;
  }

  /** The user taps a failed message: it is sent at once, and shown so. */
  function again(id: string): void {
    const own = find(id);
    if (!own || core.inFlight.has(id)) return;
    if (own.byHand) putOwn(adapter.key, { ...own, byHand: undefined });
    if (!isFile(own)) return queueText(id);
    change(core, { status: '' });
    mark(id, 'sending');
    void sendFile(id, false);
  }

  /** Takes back what was given up in the last run, in another tab, or before another account's turn on this phone. */
  async function recall({ onlyNew = false } = {}): Promise<void> {
    const aside = await asideOf(adapter.key);
    if (stopped) return;
    for (const { client_id, fate, text } of aside) {
      if (fate !== 'returned') continue;
      const isKnown = ownMessages(adapter.key).some((own) => own.client_id === client_id);
      if (!isKnown) putOwn(adapter.key, newOwn({ kind: 'text', text, client_id, state: 'returned' }));
      endAside(adapter.key, { client_id });
    }
    refill();
    const gone = aside.filter(
      ({ fate, client_id }) =>
        fate !== 'returned' && !core.removing.has(client_id) && !(onlyNew && core.revoked.has(client_id)),
    );
    if (gone.length === 0) return;
    for (const { client_id, fate } of gone) {
      core.revoked.set(client_id, (fate === 'hide' && adapter.hide) || adapter.unsend);
      const own = ownOf(core).find((each) => each.client_id === client_id);
      if (own) dropOwn(adapter.key, own);
    }
    draw(core);
    // The server may have them.
    void reload();
  }

  /** What came back to the field in the last run or another session stands there again. */
  function refill(): void {
    const back = ownMessages(adapter.key).filter(
      ({ id, state }) => state === 'returned' && !core.returned.some((own) => own.id === id),
    );
    if (back.length > 0) setReturned(core, [...back, ...core.returned]);
  }

  /** Shows what the last run of the app left behind. */
  function look(): void {
    void recall();
    refill();
    draw(core);
    retryLater();
  }

  /** Only their answers may have been lost: nothing says that they aren't sent before the server was asked. */
  async function endLate(late: OwnMessage[]): Promise<void> {
    if (late.length === 0) return;
    await reload();
    if (stopped) return;
    for (const { id } of late) {
      const own = find(id);
      if (own?.state === 'left' && !core.inFlight.has(id)) letWait(own);
    }
  }

  /** Goes on with what was on its way when the last run or another tab ended, for a while. */
  function goOn(): void {
    clearTimeout(givingUp);
    // It may have been given up without a connection to ask whether it had arrived.
    if (!stopped && waitingIn(adapter.key)) void reload();
    const left = ownOf(core).filter(({ state }) => state === 'left');
    if (stopped || left.length === 0) return;
    const isLate = (own: OwnMessage) => goesOnFor(own) === 0;
    void endLate(left.filter((own) => isLate(own) && !core.inFlight.has(own.id)));
    const soon = left.filter((own) => !isLate(own));
    if (soon.length > 0) givingUp = setTimeout(goOn, Math.min(...soon.map(goesOnFor)));
    if (adapter.isHeld?.(core.shown.get().head)) return;
    // What is written from now on comes after them where files take their turn among the texts.
    const queue = rules.picksInTurn ? inTurn : createQueue();
    for (const { id } of soon) {
      if (core.inFlight.has(id)) continue;
      core.inFlight.add(id);
      void queue(() => deliver(id));
    }
  }

  return {
    sendText,
    sendFiles,
    sendVoice,
    share,
    again,
    look,
    goOn,
    /** An own message that isn't wanted any more. */
    revoke(id: string, takeBack: (id: string) => Promise<unknown>) {
      const own = find(id);
      if (!own) return;
      giveUp(core, own, takeBack);
      draw(core);
      void reload();
    },
    stop() {
      stopped = true;
      clearTimeout(retry);
      clearTimeout(givingUp);
    },
  };
}

/** Settles with the work, or when the time is over, and says whether the work was done by then. */
async function within(work: Promise<unknown>, ms: number): Promise<boolean> {
  const done = work.then(() => true);
  if (ms === Infinity) return done;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<false>((resolve) => (timer = setTimeout(() => resolve(false), ms)));
  const isDone = await Promise.race([done, tooLate]);
  clearTimeout(timer);
  return isDone;
}

function isFile({ kind }: OwnMessage): boolean {
  return kind === 'image' || kind === 'video' || kind === 'voice';
}
