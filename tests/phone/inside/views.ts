/*
 * Holds the tree of views that React commits and answers its questions about them with fixed
 * numbers. React builds nodes through fabric, and completeRoot puts a finished set in place of the
 * root's former one; soon after, new views are told their size. Tests walk the committed views
 * with allViews and send events with tell, which passes them to the handler that React has
 * registered. Focus and blur move the one shared cursor.
 */
import { later, safely } from './engine';

// The tree of views that React builds, without anything drawn: all that is asked for its place answers alike.

export interface Shadow {
  tag: number;
  viewName: string;
  props: Record<string, unknown>;
  children: Shadow[];
  /**
   * Carried over to clones, so it tells that two nodes are the same view at different times.
   */
  instanceHandle: object;
}

type Props = Shadow['props'];
type Measured = (...numbers: number[]) => void;

/** By this name packages tell what lives outside of JavaScript, and leave it whole. */
const NATIVE = { REANIMATED_MAGIC_KEY: true };

export const WIDTH = 390;
export const HEIGHT = 844;
/** Where everything says that it stands. */
export const ROW = { x: 0, y: 100, width: WIDTH, height: 60 };

/** The field with the cursor. */
export const cursor: { at: number | null } = { at: null };

const roots = new Map<number, Shadow[]>();
/**
 * Until React registers its handler, events go nowhere.
 */
let handle: (instance: object, type: string, event: object) => void = () => undefined;

export function tell(view: Shadow, type: string, event: object = {}): void {
  if (type === 'topFocus') cursor.at = view.tag;
  // The event's own fields come last and may replace the target.
  safely(() => handle(view.instanceHandle, type, { target: view.tag, ...event }));
}

/** Every view in the order in which they are drawn; `enters` says whether to look into one. */
export function allViews(enters: (view: Shadow) => boolean = () => true): Shadow[] {
  const found: Shadow[] = [];
  const walk = (view: Shadow) => {
    // A view that is refused hides its whole subtree, as a hidden parent does on a screen.
    if (!enters(view)) return;
    found.push(view);
    view.children.forEach(walk);
  };
  for (const root of roots.values()) root.forEach(walk);
  return found;
}

/**
 * Holds instance handles rather than nodes: a commit brings cloned nodes, which would be told
 * their size again.
 */
const placed = new WeakSet<object>();

/** Each view is told its size once. */
function layOut(): void {
  for (const view of allViews()) {
    if (placed.has(view.instanceHandle)) continue;
    placed.add(view.instanceHandle);
    const frame = { x: 0, y: 0, width: WIDTH, height: HEIGHT };
    if (view.viewName === 'RNCSafeAreaProvider') {
      tell(view, 'topInsetsChange', { insets: { top: 24, bottom: 16, left: 0, right: 0 }, frame });
    }
    // A scrolling view is as high as the screen and others are 60, so 14 whole rows fit into 844.
    const height = view.viewName.includes('Scroll') ? HEIGHT : ROW.height;
    if (view.props.onLayout) tell(view, 'topLayout', { layout: { ...frame, height } });
  }
}

/**
 * The list of children is copied too, so that appending to a clone leaves the committed node as it
 * was.
 */
const copyOf = (view: Shadow, change: Partial<Shadow>): Shadow => ({
  ...view,
  children: [...view.children],
  ...change,
});
const changed = (view: Shadow, props: Props) => ({ props: { ...view.props, ...props } });
const ignore = () => undefined;

export const fabric = {
  // The props are copied because setNativeProps writes into them.
  createNode: (
    tag: number,
    viewName: string,
    _root: number,
    props: Props,
    instanceHandle: object,
  ): Shadow => ({
    ...NATIVE,
    tag,
    viewName,
    props: { ...props },
    instanceHandle,
    children: [],
  }),
  cloneNode: (view: Shadow) => copyOf(view, {}),
  cloneNodeWithNewChildren: (view: Shadow, children: Shadow[] = []) =>
    copyOf(view, { children: [...children] }),
  cloneNodeWithNewProps: (view: Shadow, props: Props) => copyOf(view, changed(view, props)),
  cloneNodeWithNewChildrenAndProps: (view: Shadow, children: Shadow[] | Props, props: Shadow[] | Props) => {
    // Takes the list and the props in either order; whichever is the array is the children.
    const [list, rest] = Array.isArray(children) ? [children, props] : [props, children];
    return copyOf(view, { ...changed(view, rest as Props), children: [...((list as Shadow[]) ?? [])] });
  },
  createChildSet: (): Shadow[] => [],
  appendChildToSet: (set: Shadow[], child: Shadow) => void set.push(child),
  appendChild: (parent: Shadow, child: Shadow) => {
    parent.children.push(child);
    return parent;
  },
  completeRoot(root: number, set: Shadow[]) {
    roots.set(root, [...set]);
    // Waits until React is done with its commit, since layout events run app code that may cause
    // the next one.
    later(layOut);
  },
  registerEventHandler: (next: typeof handle) => void (handle = next),
  unstable_DefaultEventPriority: 32,
  unstable_DiscreteEventPriority: 2,
  unstable_ContinuousEventPriority: 8,
  unstable_IdleEventPriority: 268435456,
  unstable_getCurrentEventPriority: () => 32,
  // Position within the parent comes first and position on the page last: 0, 0, 390, 60, 0, 100.
  measure: (_view: Shadow, done: Measured) =>
    void later(() => done(0, 0, ROW.width, ROW.height, ROW.x, ROW.y)),
  measureInWindow: (_view: Shadow, done: Measured) =>
    void later(() => done(ROW.x, ROW.y, ROW.width, ROW.height)),
  measureLayout: (_view: Shadow, _in: Shadow, _failed: () => void, done: Measured) =>
    void later(() => done(0, 0, ROW.width, ROW.height)),
  getBoundingClientRect: () => [ROW.x, ROW.y, ROW.width, ROW.height],
  setNativeProps: (view: Shadow, props: Props) => void Object.assign(view.props, props),
  dispatchCommand(view: Shadow, command: string) {
    // A late blur of one field must not take the cursor from another that has got it since.
    if (command === 'blur' && cursor.at === view.tag) cursor.at = null;
  },
  sendAccessibilityEvent: ignore,
  setIsJSResponder: ignore,
  configureNextLayoutAnimation: ignore,
  findShadowNodeByTag_DEPRECATED: () => null,
  findNodeAtPoint: (_view: Shadow, _x: number, _y: number, done: (found: null) => void) => done(null),
  compareDocumentPosition: () => 0,
};
