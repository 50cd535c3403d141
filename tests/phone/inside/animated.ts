/*
 * Keeps animated nodes as plain numbers in a map and emits an event when a node that is listened
 * to changes. An animation is only a timer: when it fires, the node jumps to toValue and done gets
 * the result. Stopping goes through running, which holds an ending function for each animation id,
 * so both ways out meet in the same end.
 */
import { emit } from './events';
import { later, stop } from './engine';

// The thread that moves things: values reach their ends after the time that they take, and nothing is drawn.

interface Config {
  type: string;
  value?: number;
  offset?: number;
  toValue?: number;
  frames?: number[];
  iterations?: number;
}
interface Node {
  value: number;
  offset: number;
  isHeard: boolean;
}
type Done = (result: object) => void;

const FRAME_MS = 16;
const SPRING_MS = 300;
const nodes = new Map<number, Node>();
const running = new Map<number, () => void>();

/**
 * An unknown tag is skipped here, while nodeOf throws, so an animation can still end after its
 * node was dropped.
 */
function change(tag: number, to: (node: Node) => Partial<Node>): void {
  const node = nodes.get(tag);
  if (!node) return;
  Object.assign(node, to(node));
  if (node.isHeard) emit('onAnimatedValueUpdate', { tag, value: node.value, offset: node.offset });
}

function nodeOf(tag: number): Node {
  const node = nodes.get(tag);
  if (!node) throw new Error(`Android ends the app: there is no animated node ${tag}`);
  return node;
}

export const animated = {
  createAnimatedNode: (tag: number, { value = 0, offset = 0 }: Config) =>
    void nodes.set(tag, { value, offset, isHeard: false }),
  dropAnimatedNode: (tag: number) => void nodes.delete(tag),
  getValue: (tag: number, done: (value: number) => void) => {
    const { value, offset } = nodeOf(tag);
    later(() => done(value + offset));
  },
  startListeningToAnimatedNodeValue: (tag: number) => void (nodeOf(tag).isHeard = true),
  stopListeningToAnimatedNodeValue: (tag: number) => void (nodeOf(tag).isHeard = false),
  // Both tags are checked but no link is stored, so a child doesn't follow its parent's value.
  connectAnimatedNodes: (parent: number, child: number) => void [parent, child].forEach(nodeOf),
  startAnimatingNode(id: number, tag: number, config: Config, done: Done) {
    nodeOf(tag);
    const end = (finished: boolean) => {
      running.delete(id);
      stop(timer);
      // A stopped animation leaves the node's value as it is, since no steps in between are worked
      // out.
      change(tag, ({ value }) => ({ value: finished ? (config.toValue ?? value) : value }));
      done({ finished, ...nodes.get(tag) });
    };
    // Ten frames take 10 * 16 = 160 ms, and with 3 iterations the timer waits 480 ms. Iterations
    // of 0 or undefined count as one.
    const once = config.frames ? config.frames.length * FRAME_MS : SPRING_MS;
    const endless = config.iterations === -1;
    // Timer ids start at 1, so -1 matches none, and an endless animation ends only through
    // stopAnimation.
    const timer = endless ? -1 : later(() => end(true), once * (config.iterations || 1));
    running.set(id, () => end(false));
  },
  stopAnimation: (id: number) => running.get(id)?.(),
  setAnimatedNodeValue: (tag: number, value: number) => change(tag, () => ({ value })),
  setAnimatedNodeOffset: (tag: number, offset: number) => change(tag, () => ({ offset })),
  flattenAnimatedNodeOffset: (tag: number) =>
    change(tag, ({ value, offset }) => ({ value: value + offset, offset: 0 })),
  extractAnimatedNodeOffset: (tag: number) =>
    change(tag, ({ value, offset }) => ({ value: 0, offset: value + offset })),
};
