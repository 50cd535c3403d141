/** Ways of the browser's own audio and video elements, for the browser halves of sound and video. */

/** A stream, or a recording that doesn't say how long it is, reports an infinite length. */
export function knownLength(element: HTMLMediaElement): number {
  return Number.isFinite(element.duration) ? element.duration : 0;
}

/** Plays, and tells when the browser refuses sound because the user hasn't touched the page yet. */
export function playOrWait(element: HTMLMediaElement, onRefused: () => void): void {
  element.play().catch((error: DOMException) => {
    // Any other failure is told by the element's own events, or is a pause that came first.
    if (error.name === 'NotAllowedError') onRefused();
  });
}

/** Every browser takes these for the user's touch, but not the end of a scroll. */
const TOUCHES = ['touchend', 'mouseup', 'click', 'keydown'] as const;
const hasTouched = () => navigator.userActivation?.isActive ?? true;

/** The next touch or key, after which sound is allowed. Answers the function that ends the waiting. */
export function onNextTouch(listener: () => void): () => void {
  const end = () => TOUCHES.forEach((name) => document.removeEventListener(name, told, true));
  const told = () => {
    if (!hasTouched()) return;
    end();
    listener();
  };
  TOUCHES.forEach((name) => document.addEventListener(name, told, true));
  return end;
}

/** More than the app holds at a time. */
const READY = { audio: 8, video: 4 };
type Kind = keyof typeof READY;
const spare: Record<Kind, HTMLMediaElement[]> = { audio: [], video: [] };
/** Those that no touch has allowed to sound. */
const unheard = new Set<HTMLMediaElement>();

/**
 * Safari lets only those elements sound by themselves that were there, and changed, when the user touched the page. So
 * some are always ready, and what was given back is used again: else each next voice would wait for a tap.
 */
export function takeElement<K extends Kind>(kind: K): HTMLElementTagNameMap[K] {
  const element = (spare[kind].pop() ?? make(kind)) as HTMLElementTagNameMap[K];
  // A place that was asked for before anything had loaded would otherwise be where the next one begins.
  const fresh = { currentTime: 0, loop: false, muted: false, volume: 1, defaultPlaybackRate: 1 };
  return Object.assign(element, fresh);
}

/** Answers an idle element: what its owner still asks of it mustn't reach the next one. */
export function giveBack<Element extends HTMLAudioElement | HTMLVideoElement>(element: Element): Element {
  unload(element);
  spare[element instanceof HTMLVideoElement ? 'video' : 'audio'].push(element);
  return element.cloneNode() as Element;
}

function make(kind: Kind): HTMLMediaElement {
  const element = document.createElement(kind);
  unheard.add(element);
  return element;
}

let context: AudioContext | undefined;
let tones = 0;

/** What plays tones, until `endTone`: one for all, as Safari lets it sound by itself once it has done so at a touch. */
export function beginTone(): AudioContext {
  tones += 1;
  context ??= new AudioContext();
  void context.resume();
  return context;
}

export function endTone(): void {
  tones -= 1;
  if (tones === 0) void context?.suspend();
}

function allowSound({ type }: Event): void {
  if (!hasTouched()) return;
  if (!context && 'AudioContext' in globalThis) void beginTone().resume().then(endTone);
  for (const kind of ['audio', 'video'] as const)
    while (spare[kind].length < READY[kind]) spare[kind].push(make(kind));
  for (const element of unheard) {
    // One that plays without its sound gets it in its own way.
    if (!element.paused) continue;
    element.muted = !element.muted;
    element.muted = !element.muted;
    // This one may have been a scroll after all: a tap ends in a click, too.
    if (type !== 'touchend') unheard.delete(element);
  }
}
TOUCHES.forEach((name) => globalThis.document?.addEventListener(name, allowSound, true));

/** Frees the element's decoder and download at once, without waiting for the garbage collector. */
export function unload(element: HTMLMediaElement): void {
  element.pause();
  element.removeAttribute('src');
  element.load();
}
