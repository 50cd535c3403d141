import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import type { VoicePostRecord } from '#/contract/voice';
import { accountInForce } from '#/lib/accountInForce';
import { useBack } from '#/lib/backLayers';
import { errorText } from '#/lib/errorText';
import { dropBegun } from '#/lib/posting/begun';
import { keepBegunVoice, keepBegunWords, takeUpBegunVoice } from '#/lib/posting/begunVoice';
import { newPublication, type Publication } from '#/lib/posting/publication';
import { wantsAgain } from '#/lib/posting/unsharedVoices';
import { voicePublished } from '#/lib/posting/voicePosting';
import { shareVoice } from '#/lib/posting/voiceSharing';
import { useStore } from '#/lib/store';
import { holdPage, notePageShared } from '#/lib/unsavedWork';
import { isRecording, type Outgoing } from '#/lib/voice/take';
import { useTake } from '#/lib/voice/useTake';
import { onActivity } from '#/platform/appState';
import { hideKeyboard } from '#/platform/keyboard';
import { NATIVE } from '#/platform/motion';
import { frameSize } from '#/platform/window';
import { hasText, missing, NO_TEXT, textToSend, type PostText } from './newPost';

const VOICE_POST = { longest: 1800, texts: { tooShort: 'Too short — record a little longer' } };
const SLIDE_MS = 260;
/** After this time the page closes, even if its slide hasn't ended. */
const GONE_MS = 320;
const SLIDE_DOWN_MS = 320;
const SHAKE_STEPS = [8, -8, 8, 0];
const SHAKE_STEP_MS = 60;

export interface NewPostProps {
  token: string;
  /** Something lies over the page: a recording ends there, and its take is kept. */
  covered?: boolean;
  onClose: () => void;
  /** The post as the server answers it, right after `onClose`. */
  onPosted: (post: VoicePostRecord) => void;
}

/** Texts, sharing and leaving of the composer; the recording has an engine of its own. */
export function useNewPost({ token, covered = false, onClose, onPosted }: NewPostProps) {
  const engine = useTake(VOICE_POST);
  const [text, setText] = useState<PostText>(NO_TEXT);
  const [sending, setSending] = useState(false);
  const hint = useStore(engine.state, (now) =>
    missing({ take: now.take !== null, text: hasText(text), recording: isRecording(now) }),
  );
  const message = useStore(engine.state, (now) => now.message);
  const { moves, slideTo, shake } = usePageMotion();
  // The page has begun to leave, or is gone.
  const closing = useRef(false);
  // The take's last try that failed: if only the answer was lost, the next one must not publish it twice.
  const failed = useRef<Publication | null>(null);
  /** The take isn't wanted any more. */
  const giveUp = useCallback(() => {
    failed.current?.giveUp();
    failed.current = null;
  }, []);
  useEffect(() => {
    closing.current = false;
    return () => {
      closing.current = true;
      giveUp();
    };
  }, [giveUp]);

  // What "Share" found missing is there now, or something else is.
  useEffect(
    () => () => {
      if (engine.state.get().message === hint) engine.say('');
    },
    [engine, hint],
  );

  const hasVoice = useStore(engine.state, ({ phase }) => phase !== 'empty');
  const isBegun = (hasVoice || hasText(text)) && !sending;
  useEffect(() => (isBegun ? holdPage(true) : undefined), [isBegun]);
  // If that fails in another account's time, its author is asked once they are back.
  useEffect(() => (sending ? notePageShared() : undefined), [sending]);

  useEffect(() => {
    if (covered) void engine.stop();
  }, [engine, covered]);

  const [owner] = useState(() => accountInForce.get() ?? '');
  const take = useStore(engine.state, (now) => now.take);
  // What was shared is kept with its publication.
  const keep = useEffectEvent(() => {
    if (!sending && !failed.current) keepBegunVoice(owner, engine.state.get(), text);
  });
  useEffect(() => {
    if (!take) return undefined;
    keep();
    const stop = onActivity((now) => now === 'background' && keep());
    return () => {
      stop();
      dropBegun('Voice', owner);
    };
  }, [owner, take]);
  useEffect(() => (take ? keepBegunWords(owner, text) : undefined), [owner, take, text]);
  const takeUp = useEffectEvent(async (voice: Outgoing, words: PostText) => {
    if (closing.current || hasText(text) || !(await engine.putBack(voice))) return false;
    setText(words);
    return true;
  });
  useEffect(() => {
    takeUpBegunVoice<PostText>(owner, (voice, words) => takeUp(voice, words)).catch(() => undefined);
  }, [owner]);

  async function share() {
    if (sending || closing.current) return;
    const { take, seconds } = engine.state.get();
    if (hint || !take) {
      engine.say(hint);
      shake();
      return;
    }
    hideKeyboard();
    engine.say('');
    setSending(true);
    // Kept here, as a voice that is on its way may outlast the page.
    const publication = failed.current ?? newPublication();
    dropBegun('Voice', owner);
    const asks = async (reason: string) =>
      closing.current && !publication.isOver() && wantsAgain(owner, reason, publication);
    failed.current = null;
    try {
      await engine.preview.stop();
      const voice = { ...take, ...textToSend(text), seconds };
      const post = await engine.send(() => {
        void publication.keepVoice(voice);
        return shareVoice({ owner, token, publication, voice, asks });
      });
      const isWanted = !publication.isOver();
      publication.end();
      if (!isWanted) return;
      if (closing.current) {
        // Home shows how far the server is, as after every other one.
        if (accountInForce.get() === owner) voicePublished(owner, post.id);
        return;
      }
      closing.current = true;
      slideTo('down', () => {
        onClose();
        onPosted(post);
      });
    } catch (error) {
      if (closing.current || publication.isOver()) return publication.giveUp();
      failed.current = publication;
      engine.say(errorText(error));
      setSending(false);
    }
  }

  function leave() {
    if (sending || closing.current) return;
    closing.current = true;
    giveUp();
    hideKeyboard();
    slideTo('right', onClose);
  }
  useBack(true, leave);

  return { engine, text, setText, sending, hint, message, moves, share, giveUp, leave };
}

function usePageMotion() {
  const [away] = useState(() => new Animated.Value(frameSize().width));
  const down = useAnimatedValue(0);
  const shaken = useAnimatedValue(0);
  useEffect(() => {
    move(away, 0, SLIDE_MS, Easing.out(Easing.cubic)).start();
  }, [away]);

  function slideTo(side: 'right' | 'down', gone: () => void) {
    const { width, height } = frameSize();
    let told = false;
    const tell = () => {
      if (told) return;
      told = true;
      clearTimeout(timer);
      gone();
    };
    const isDown = side === 'down';
    // A slide that the system holds up must not keep the page open.
    const timer = setTimeout(tell, isDown ? SLIDE_DOWN_MS * 2 : GONE_MS);
    const ease = Easing.in(Easing.cubic);
    const run = isDown ? move(down, height, SLIDE_DOWN_MS, ease) : move(away, width, SLIDE_MS, ease);
    run.start(tell);
  }

  function shake() {
    shaken.setValue(0);
    Animated.sequence(
      SHAKE_STEPS.map((offset) => move(shaken, offset, SHAKE_STEP_MS, Easing.linear)),
    ).start();
  }

  const moves = {
    page: { transform: [{ translateX: away }, { translateY: down }] },
    message: { transform: [{ translateX: shaken }] },
  };
  return { moves, slideTo, shake };
}

function move(value: Animated.Value, toValue: number, duration: number, easing: (t: number) => number) {
  return Animated.timing(value, { toValue, duration, easing, useNativeDriver: NATIVE });
}
