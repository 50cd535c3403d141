import { isOvertaken } from '#/crypto/state';
import { onServerBack } from '../../serverBack';
import { written } from '#/shared/written';
import type { Outgoing } from '../../voice/take';
import { isAwaited } from '../../unsavedWork';
import { membersOf } from '../albums';
import { createActs } from './acts';
import type { ChatAdapter } from './adapter';
import { createAttach } from './attach';
import { change, createCore, excessIn, ownOf, patchHead, setField, setRows, setTyped } from './core';
import { createDraft } from './draft';
import { dropTarget, offerEdits, saveEdit } from './edits';
import { createLoading } from './loading';
import { restored } from './outbox';
import { createSending } from './sending';
import { createTypingOut } from './typingOut';
import type { ChatRow, Conversation, SharedPost } from './types';

/** The whole engine: what only some chats offer is handed out by their own modules. */
export interface Engine<Head> extends Conversation<Head> {
  readonly token: string;
  hide(row: ChatRow): void;
  share(shared: SharedPost): Promise<void>;
  /** Sends what lies unsent, and takes back what was given up before the server had named it. */
  resume(): void;
  /** Something in it changed: it loads, if it is open. Answers whether it is. */
  news(): boolean;
  /** The phone's files of own messages are gone: those that the server has are loaded from there. */
  dropLocalFiles(): void;
  /** Shows none of its messages any more. */
  clear(): boolean;
  /** Nothing is on its way, and nobody looks. */
  isIdle(): boolean;
  /** Something was typed or recorded that isn't on the disk. */
  hasDraft(): boolean;
  /** A recording waits for the next opening. */
  hasTake(): boolean;
  /** The account has left this phone. */
  stop(): void;
}

/** One conversation of any kind; its adapter says what it does in its own way. */
export function createConversation<Head>(adapter: ChatAdapter<Head>): Engine<Head> {
  const core = createCore(adapter);
  const loading = createLoading(core);
  /** Loads also while the chat is closed, but not with another account's keys, which wouldn't open the page. */
  const reload = async () => (isOvertaken(adapter.token) ? undefined : loading.ask());
  const sending = createSending(core, reload);
  const acts = createActs(core, sending.revoke, reload);
  const typingOut = createTypingOut(core);
  let flies = false;
  let lookChanges = 0;
  const draft = createDraft(core);
  /** The user is led away from it, and doesn't close it. */
  let isLed = false;
  let closedAt = -Infinity;
  let kept: Outgoing | null = null;
  const attach = createAttach(core, (files) => sending.sendFiles(files, flies));
  function resume() {
    sending.look();
    sending.goOn();
    if (!isOvertaken(adapter.token)) draft.compareLeft();
  }
  const stops = [
    restored.on((key) => key === adapter.key && resume()),
    onServerBack(() => {
      sending.goOn();
      if (isOvertaken(adapter.token)) return;
      // The server may have messages that were given up without an answer.
      if (core.revoked.size > 0) void loading.ask();
      loading.tellSeen();
      draft.compareLeft();
      // Whoever wrote and left without a connection: perhaps not even the thread was known.
      const isHeld = core.opens === 0 && adapter.isHeld?.(core.shown.get().head);
      if (isHeld && ownOf(core).some(({ state }) => state !== 'sending')) restored.emit(adapter.key);
    }),
  ];
  let ends: (() => void)[] = [];

  return {
    key: adapter.key,
    token: adapter.token,
    get: core.shown.get,
    subscribe: core.shown.subscribe,
    flying: core.flying,
    resume,

    open() {
      core.opens += 1;
      if (core.opens === 1) {
        isLed = false;
        // A user who comes back while the page still slides out finds the old field there.
        setField(core, core.typed);
        ends = [loading.open(), typingOut.open()];
        sending.look();
        offerEdits(core, true);
        draft.takeUp();
      }
      let isOpen = true;
      return () => {
        if (!isOpen) return;
        isOpen = false;
        core.opens -= 1;
        if (core.opens > 0) return;
        for (const end of ends) end();
        core.covered = false;
        change(core, { notice: '', status: '' });
        closedAt = Date.now();
        // What was typed waits for the next opening; a choice without words goes.
        const { editing } = core.shown.get();
        // Nor does an emptied message wait: the next one would take its place.
        if (!isLed && editing && (editing.text === core.typed || !written(core.typed))) dropTarget(core);
        if (!isLed && !draft.hasWords()) change(core, { replyTo: null });
        draft.save();
      };
    },
    setCovered: loading.setCovered,
    setMoving: loading.setMoving,
    fieldFocused: loading.fieldFocused,
    refresh: async (since) => (since && loading.hasBegun(since) ? undefined : loading.ask()),
    loadOlder: loading.loadOlder,

    leadAway: () => void (isLed = true),
    type(text) {
      isLed = false;
      // The server may have the message that was given up.
      if (setTyped(core, text)) void reload();
      typingOut.typed(text);
      draft.note();
    },
    typed: () => core.typed,
    excess: () => excessIn(core),
    send(text, fly = false) {
      typingOut.stop();
      if (!saveEdit(core, text, reload)) sending.sendText(text, fly);
      draft.save();
    },
    sendVoice: (recording, fly = false) => void sending.sendVoice(recording, fly),
    keepTake: (recording) => void (kept = recording),
    keptTake() {
      const recording = kept;
      kept = null;
      return recording;
    },
    attach(source, fly = false) {
      flies = fly;
      return attach(source);
    },
    retry(row) {
      for (const member of membersOf(row)) if (member.state === 'failed') sending.again(member.id);
    },

    reply: acts.reply,
    edit: acts.edit,
    dropTarget: () => dropTarget(core),
    toggleLike: acts.toggleLike,
    react: acts.react,
    unsend: (row) => acts.removeAll(row, adapter.unsend),
    hide: (row) => adapter.hide && acts.removeAll(row, adapter.hide),
    share: sending.share,

    news() {
      if (core.opens > 0) void loading.ask();
      // A change that the last run sent may have arrived late.
      else draft.compareLeft();
      return core.opens > 0;
    },
    patchHead: (patch) => patchHead(core, patch),
    setStatus: (status) => change(core, { status }),
    setLook({ theme, font }, saved) {
      const held = core.shown.get();
      change(core, { theme: theme ?? held.theme, font: font ?? held.font });
      const mine = (lookChanges += 1);
      const end = (at: number) => {
        if (mine === lookChanges) core.lookTakenAt = at;
      };
      end(saved ? Infinity : Date.now());
      saved?.then(
        () => end(Date.now()),
        () => end(0),
      );
    },

    dropLocalFiles() {
      setRows(
        core,
        core.rows.map((row) => {
          const { localUri, ...rest } = row;
          return localUri ? rest : row;
        }),
      );
    },
    clear() {
      loading.forget();
      setRows(core, []);
      change(core, { phase: 'empty' });
      if (core.opens > 0) void loading.ask();
      return true;
    },
    hasDraft: () => (kept !== null || draft.isUnsaved()) && (core.opens > 0 || isAwaited(closedAt)),
    hasTake: () => kept !== null,
    isIdle: () =>
      core.opens === 0 &&
      core.inFlight.size === 0 &&
      core.edits.get().size === 0 &&
      kept === null &&
      ownOf(core).length === 0 &&
      !core.typed,
    stop() {
      for (const stop of stops) stop();
      sending.stop();
      draft.stop();
      core.edits.set(new Map());
      kept = null;
      for (const end of ends) end();
    },
  };
}
