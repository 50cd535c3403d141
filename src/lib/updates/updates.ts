import { useEffect } from 'react';
import { onActivity } from '#/platform/appState';
import * as kv from '#/platform/kv';
import * as marker from '#/platform/marker';
import { defineTask, repeatTask } from '#/platform/tasks';
import { isWriting } from '#/platform/textField';
import {
  checkForUpdate,
  fetchUpdate,
  reloadApp,
  runsInstalledLogic,
  updatesEnabled,
  useUpdatePending,
  type ReloadScreen,
} from '#/platform/updates';
import { isWithin } from '../isWithin';
import { pause } from '../pause';
import { pickerActive } from '../pictures/pickerState';
import { markAt } from '../startup';
import { createStore, useStore } from '../store';
import { areDraftsLeft, isBusy } from '../unsavedWork';
import { DOT_CANVAS, DOT_DATA_URI } from './dotImage';

/** How far the look for an update at launch has come; "arrive": one waits for the intro to hand over to it. */
export type LaunchPhase = 'checking' | 'downloading' | 'arrive' | 'ready';

const MARKER = 'kivo.justUpdated';
const FRESH_MS = 180_000;
const TASK = 'kivo-background-update';
const TASK_MINUTES = 15;

const CHECK_WAIT_MS = 1000;
/** A fresh install may be far behind, so it waits longer for its first update. */
const DOWNLOAD_WAIT_MS = runsInstalledLogic ? 8000 : 6000;
const RELOAD_WAIT_MS = 4000;
const QUIET_EVERY_MS = 30_000;
const AWAY_MS = 60_000;

const RELOAD_SCREEN: ReloadScreen = {
  backgroundColor: '#0a0b0f',
  image: { url: DOT_DATA_URI, ...DOT_CANVAS, scale: 1 },
};

const phase = createStore<LaunchPhase>(updatesEnabled ? 'checking' : 'ready');
let launchRun: Promise<void> | null = null;
/** An update that arrived during the launch, for the intro. */
let isPending = false;
/** A downloaded update, for a moment when nobody is using the app. */
let isWaiting = false;
let introGone = false;
let isChecking = false;
let lastCheck = 0;

const taskDefined = defineBackgroundCheck();
/** Whether this start of the logic is the one right after an update. */
export const STARTED_AFTER_UPDATE = isFresh(readMarker());
/** Read once: the look at launch sees the marker as it was, also when it has been deleted since. */
const markerAtLoad = kv.get(MARKER).catch(() => null);

/** Looks for an update while the intro is up. It starts once, however often it is called. */
export function applyUpdateAtStart(): Promise<void> {
  launchRun ??= lookAtLaunch().catch(() => phase.set('ready'));
  return launchRun;
}

export function useUpdatingAtStart(): LaunchPhase {
  return useStore(phase);
}

/** From now on an update comes too late for this launch. */
export function noteIntroGone(): void {
  introGone = true;
}

/** Starts the update that arrived during the launch, if one did. Returns only when that failed. */
export async function applyPendingUpdate(): Promise<void> {
  if (!isPending) return;
  isPending = false;
  await writeMarker();
  await reloadNow().catch(() => undefined);
  await pause(RELOAD_WAIT_MS);
  await deleteMarker();
}

/** Whether this launch came right after an update. The next one looks for updates again. */
export async function consumeJustUpdated(): Promise<boolean> {
  const value = await markerAtLoad;
  if (!value) return false;
  await deleteMarker();
  return isFresh(value);
}

/** Looks for updates while the app runs, and starts one after the user has been away for a while. Mounted once. */
export function useQuietUpdates(): void {
  const pending = useUpdatePending();
  useEffect(() => {
    if (pending) isWaiting = true;
  }, [pending]);
  useEffect(watchQuietly, []);
}

export function watchQuietly(): (() => void) | undefined {
  if (!updatesEnabled) return undefined;
  if (taskDefined) repeatTask(TASK, TASK_MINUTES).catch(() => undefined);
  void fetchQuietly();
  const timer = setInterval(() => void fetchQuietly(), QUIET_EVERY_MS);
  let leftAt: number | null = null;
  const stop = onActivity((now) => {
    if (now === 'background') {
      leftAt = Date.now();
      return;
    }
    const away = leftAt === null ? 0 : Date.now() - leftAt;
    leftAt = null;
    void (away >= AWAY_MS ? swapIfReady() : fetchQuietly());
  });
  return () => {
    clearInterval(timer);
    stop();
  };
}

async function lookAtLaunch(): Promise<void> {
  if (!updatesEnabled || STARTED_AFTER_UPDATE || isFresh(await markerAtLoad)) return phase.set('ready');
  lastCheck = Date.now();
  const check = checkForUpdate().catch(() => false);
  const found = await inTime(check, CHECK_WAIT_MS);
  markAt('check');
  if (!found || introGone) {
    void fetchLate(check);
    return phase.set('ready');
  }
  phase.set('downloading');
  const download = fetchUpdate().catch(() => false);
  if (await inTime(download, DOWNLOAD_WAIT_MS)) {
    isPending = true;
    return phase.set('arrive');
  }
  void download.then((isNew) => isNew && markReady());
  phase.set('ready');
}

/** An update that was found too late for the launch waits for a later moment. */
async function fetchLate(check: Promise<boolean>): Promise<void> {
  if ((await check) && (await fetchUpdate().catch(() => false))) markReady();
}

async function fetchQuietly(): Promise<void> {
  if (!updatesEnabled || isChecking || isWithin(QUIET_EVERY_MS, lastCheck)) return;
  isChecking = true;
  lastCheck = Date.now();
  try {
    if ((await checkForUpdate()) && (await fetchUpdate())) markReady();
  } catch {
    // The next look may have more luck.
  } finally {
    isChecking = false;
  }
}

function markReady(): void {
  isWaiting = true;
}

async function swapIfReady(): Promise<void> {
  // Users who write, and only look something up in another app, find their words as they were.
  if (!isWaiting || pickerActive() || isBusy() || isWriting() || areDraftsLeft()) return;
  isWaiting = false;
  await writeMarker();
  await reloadNow().catch(markReady);
}

async function reloadNow(): Promise<void> {
  try {
    await reloadApp(RELOAD_SCREEN);
  } catch {
    await reloadApp();
  }
}

function defineBackgroundCheck(): boolean {
  try {
    defineTask(TASK, async () => {
      if (updatesEnabled && (await checkForUpdate())) await fetchUpdate();
    });
    return true;
  } catch {
    return false;
  }
}

/** null when the answer took too long. */
async function inTime<T>(answer: Promise<T>, waitMs: number): Promise<T | null> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const patience = new Promise<null>((resolve) => (timer = setTimeout(() => resolve(null), waitMs)));
  const first = await Promise.race([answer, patience]);
  clearTimeout(timer);
  return first;
}

// The marker says when the logic was last replaced. It stands in two stores: one of them can be read before
// anything is drawn, the other is there on every phone.

function readMarker(): string | null {
  try {
    return marker.get(MARKER);
  } catch {
    return null;
  }
}

async function writeMarker(): Promise<void> {
  const now = String(Date.now());
  await kv.set(MARKER, now).catch(() => undefined);
  try {
    marker.set(MARKER, now);
  } catch {
    // The other store has it.
  }
}

async function deleteMarker(): Promise<void> {
  await kv.remove(MARKER).catch(() => undefined);
  try {
    marker.remove(MARKER);
  } catch {
    // It grows old by itself.
  }
}

function isFresh(value: string | null): boolean {
  return Boolean(value) && isWithin(FRESH_MS, Number(value));
}
