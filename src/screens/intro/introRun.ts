import { Animated, Easing } from 'react-native';
import { markAt, markIntroDone, onAppReady } from '#/lib/startup';
import { createStore } from '#/lib/store';
import {
  applyPendingUpdate,
  noteIntroGone,
  STARTED_AFTER_UPDATE,
  type LaunchPhase,
} from '#/lib/updates/updates';
import { NATIVE } from '#/platform/motion';
import { placeAt, type RoamPath } from './roamPath';

/**
 * "whole": the logo stands and the app may come. "roaming": its dot is on its way while an update downloads.
 * "forming": it comes home and the logo forms. "updating": the app is being started anew. "leaving": it is done.
 */
type Run = 'whole' | 'roaming' | 'forming' | 'updating' | 'leaving';

/** The app waits for any look for an update ("all"), only for one that has found something ("looks"), or no more. */
type Patience = 'all' | 'looks' | 'none';

/** "still" shows the whole logo; in "roam" its dot is on its way while an update downloads. */
export type IntroStage = 'still' | 'roam' | 'gone';

const CHECK_PATIENCE_MS = 1000;
const PATIENCE_MS = 8000;
const RING_MS = 230;
const WORD_MS = 250;
const RING_AFTER_MS = 110;
const APP_PATIENCE_MS = 3500;
const LEAST_ROAM_MS = 700;
const HOME_MS = 400;
const FORM_AFTER_MS = 200;
const FORM_PATIENCE_MS = 7000;
const FX_IN_MS = 200;
const LEAVE_MS = 170;

/** Plays the launch: `follow` tells it how far the look for an update has come, `start` answers how to end it. */
export function createIntro(path: RoamPath) {
  const stage = createStore<IntroStage>('still');
  const values = {
    ring: new Animated.Value(1),
    word: new Animated.Value(1),
    roam: new Animated.Value(0),
    homeX: new Animated.Value(0),
    homeY: new Animated.Value(0),
    fx: new Animated.Value(0),
    leave: new Animated.Value(0),
  };
  const ends = new Set<() => void>();
  let phase: LaunchPhase = 'checking';
  let run: Run = 'whole';
  let patience: Patience = 'all';
  let appReady = false;
  let mayForm = false;
  let roamingSince = 0;

  function after(ms: number, call: () => void): () => void {
    const timer = setTimeout(call, ms);
    const end = () => clearTimeout(timer);
    ends.add(end);
    return end;
  }
  function whenReady(call: () => void): void {
    ends.add(onAppReady(call));
  }
  function animate(value: Animated.Value, toValue: number, duration: number, easing = Easing.linear) {
    return Animated.timing(value, { toValue, duration, easing, useNativeDriver: NATIVE });
  }

  let forgetFallback: () => void = () => undefined;

  function start(): () => void {
    forgetFallback = after(PATIENCE_MS, () => {
      patience = 'none';
      whenReady(leave);
    });
    after(CHECK_PATIENCE_MS, () => {
      if (patience === 'all') patience = 'looks';
      tryLeave();
    });
    whenReady(() => {
      appReady = true;
      tryLeave();
    });
    return () => ends.forEach((end) => end());
  }

  function follow(now: LaunchPhase): void {
    phase = now;
    if (run === 'roaming') tryForm();
    if (run !== 'whole') return;
    if (phase === 'downloading' && !STARTED_AFTER_UPDATE) startRoaming();
    else if (phase === 'arrive') void startUpdate();
    else tryLeave();
  }

  function tryLeave(): void {
    const settled =
      phase === 'ready' || patience === 'none' || (phase === 'checking' && patience === 'looks');
    if (appReady && run === 'whole' && settled) leave();
  }

  function leave(): void {
    if (run === 'leaving') return;
    run = 'leaving';
    markAt('left');
    noteIntroGone();
    animate(values.leave, 1, LEAVE_MS, Easing.bezier(0.3, 0, 0.5, 1)).start(() => {
      stage.set('gone');
      markIntroDone();
    });
  }

  /** Starts the app anew with the update. Only when that fails does the launch go on. */
  async function startUpdate(): Promise<void> {
    run = 'updating';
    await applyPendingUpdate().catch(() => undefined);
    patience = 'none';
    stand();
  }

  /** Puts the whole logo there, unless a time limit has let the app in meanwhile. */
  function stand(): void {
    if (run !== 'leaving') run = 'whole';
    tryLeave();
  }

  function startRoaming(): void {
    forgetFallback();
    values.ring.setValue(0);
    values.word.setValue(0);
    run = 'roaming';
    roamingSince = performance.now();
    stage.set('roam');
    const openGate = () => {
      mayForm = true;
      tryForm();
    };
    whenReady(() => after(0, openGate));
    after(APP_PATIENCE_MS, openGate);
    const length = path.T.at(-1) ?? 0;
    animate(values.roam, length, length).start();
    animate(values.fx, 1, FX_IN_MS).start();
  }

  function tryForm(): void {
    if (run !== 'roaming' || !mayForm || (phase !== 'ready' && phase !== 'arrive')) return;
    run = 'forming';
    const arrived = phase === 'arrive';
    after(arrived ? roamingSince + LEAST_ROAM_MS - performance.now() : 0, () => {
      values.roam.stopAnimation((time) => {
        const { x, y } = placeAt(path, time);
        const easing = Easing.out(Easing.quad);
        animate(values.fx, 0, HOME_MS).start();
        animate(values.homeX, -x, HOME_MS, easing).start();
        animate(values.homeY, -y, HOME_MS, easing).start();
        after(FORM_AFTER_MS, () => formLogo(arrived));
      });
    });
  }

  function formLogo(arrived: boolean): void {
    const wait = Math.max(0, roamingSince + RING_AFTER_MS - performance.now());
    after(arrived ? 0 : wait, () => {
      const writing = Animated.sequence([animate(values.ring, 1, RING_MS), animate(values.word, 1, WORD_MS)]);
      writing.start(({ finished }) => {
        if (finished && arrived) void startUpdate();
        else if (finished) stand();
      });
    });
    after(wait + RING_MS + WORD_MS + FORM_PATIENCE_MS, () => {
      values.ring.setValue(1);
      values.word.setValue(1);
      leave();
    });
  }

  return { stage, values, start, follow };
}
