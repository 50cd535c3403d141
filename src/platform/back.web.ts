import { addBackListener, hasBackListeners, pressBack, type BackListener, type BackPlace } from './backStack';

/**
 * The browser's back button can't be refused: it goes to the entry before. So there are spare entries of this
 * same page to go back to. One would do, but some browsers skip an entry that was added without a touch since
 * the last press, and then a second press in a row would leave the page.
 */
const SPARES = 5;
/** Others skip every entry that wasn't touched while it was the newest one: so each touch adds another, up to this many. */
const MOST = 2 * SPARES;

let wired = false;
let place = 0;
/** A finger or key went down since the last move, and not to go back by Alt and an arrow: letting go ends a touch. */
let touching = false;

/** Escape asks the listeners too, but it never leaves the page. */
export function onBack(listener: BackListener, place?: BackPlace): () => void {
  const stop = addBackListener(listener, place);
  wire();
  addSpares();
  return stop;
}

function wire(): void {
  if (wired) return;
  wired = true;
  place = currentPlace();
  window.addEventListener('popstate', moved);
  window.addEventListener('pointerdown', touched, { capture: true, passive: true });
  // An entry counts as touched only once the finger or the key is let go.
  for (const type of ['pointerup', 'keyup'])
    window.addEventListener(type, addTouched, { capture: true, passive: true });
  // Text fields keep their keys to themselves: asked before them, Escape closes what a field stands in, too.
  window.addEventListener('keydown', pressed, { capture: true });
}

function touched(): void {
  touching = true;
  addSpares();
}

function pressed(event: KeyboardEvent): void {
  touched();
  if (event.altKey || event.metaKey) touching = false;
  if (event.key !== 'Escape' || event.isComposing) return;
  if (pressBack()) event.preventDefault();
}

function moved(): void {
  touching = false;
  const before = place;
  place = currentPlace();
  if (place >= before) return;
  // First to our own first entry: where no page lies before it, the browser's next press leaves.
  if (!pressBack()) history.go(-place || -1);
  else if (place === 0) addSpares();
}

function addSpares(): void {
  if (!hasBackListeners()) return;
  while (place < SPARES) add();
}

function addTouched(): void {
  if (touching && place < MOST && hasBackListeners()) add();
  touching = false;
}

function add(): void {
  place += 1;
  history.pushState({ ...(history.state as object | null), spare: place }, '');
}

function currentPlace(): number {
  return (globalThis.history?.state as { spare?: number } | null | undefined)?.spare ?? 0;
}

// Loaded anew, the page has its entries still, also where nothing listens yet, as before a log-in.
if (currentPlace() > 0) wire();
