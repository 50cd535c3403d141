/** Where something stood that has left the page. */
interface Place {
  parent: Node;
  previous: Node | null;
  next: Node | null;
}

const places = new WeakMap<Node, Place>();

/** Remembers where everything stood that leaves the page from now on, and tells of changes that can take the focus. */
export function watchRemovals(changed: () => void): () => void {
  const observer = new MutationObserver((records) => {
    for (const { target, removedNodes, previousSibling, nextSibling } of records)
      for (const node of removedNodes)
        places.set(node, { parent: target, previous: previousSibling, next: nextSibling });
    changed();
  });
  observer.observe(document.body, { subtree: true, childList: true, attributeFilter: ['disabled'] });
  return () => observer.disconnect();
}

export function isInReach(element: Element): boolean {
  return element.isConnected && !element.matches(':disabled') && !element.closest('[inert]');
}

/**
 * Moves the focus to where an element stood that has left the page: into what took its place, else to what Tab comes
 * to after it or before it, in the closest part of the page.
 */
export function focusPlaceOf(element: Node): void {
  for (let place = placeOf(element); place; place = placeOf(place.parent)) {
    const { parent } = place;
    if (!parent.isConnected) continue;
    const previous = stillThere(place, 'previous');
    const next = stillThere(place, 'next');
    const found = successor(parent, previous, next) ?? stopFrom(next) ?? stopBefore(previous);
    if (found) return focusOn(found);
  }
}

/** Where the focus goes among what stands between both neighbours now. */
function successor(parent: Node, previous: Node | null, next: Node | null): HTMLElement | undefined {
  const all: Node[] = [];
  let node = previous ? previous.nextSibling : parent.firstChild;
  for (; node && node !== next; node = node.nextSibling) all.push(node);
  const stops = all.flatMap(stopsIn);
  const field = stops.find((each) => each.matches(FIELD));
  if (field || stops.length < 2) return field ?? stops[0];
  // The first of several buttons may throw away what has just begun: the focus goes around them, and Tab to that one.
  return (all.length > 1 ? parent : all[0]) as HTMLElement;
}

function focusOn(element: HTMLElement): void {
  if (!element.matches(STOPS)) element.tabIndex = -1;
  element.focus({ preventScroll: true });
}

function placeOf(node: Node): Place | undefined {
  const { parentNode, previousSibling, nextSibling } = node;
  if (node === document.body) return undefined;
  return parentNode ? { parent: parentNode, previous: previousSibling, next: nextSibling } : places.get(node);
}

/** The neighbour on that side; if it has left since, too, the next one that is still there. */
function stillThere(place: Place, side: 'previous' | 'next'): Node | null {
  let node = place[side];
  while (node && node.parentNode !== place.parent) node = places.get(node)?.[side] ?? null;
  return node;
}

function stopFrom(node: Node | null): HTMLElement | undefined {
  for (let next = node; next; next = next.nextSibling) {
    const [first] = stopsIn(next);
    if (first) return first;
  }
  return undefined;
}

function stopBefore(node: Node | null): HTMLElement | undefined {
  for (let previous = node; previous; previous = previous.previousSibling) {
    const stops = stopsIn(previous);
    const end = stops.at(-1);
    // Takes the message, not a button inside it.
    if (end) return stops.find((each) => each.contains(end));
  }
  return undefined;
}

const FIELD = 'input, textarea';
const STOPS = `${FIELD}, [tabindex="0"]`;

function stopsIn(node: Node): HTMLElement[] {
  if (!(node instanceof HTMLElement)) return [];
  const all = [node, ...node.querySelectorAll<HTMLElement>(STOPS)];
  return all.filter((each) => each.matches(STOPS) && isInReach(each) && each.checkVisibility());
}
