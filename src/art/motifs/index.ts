import { animals } from './animals';
import { food } from './food';
import { shapes } from './shapes';
import { things } from './things';

/** Small flat pictures in up to three colours, around the origin. */
export const S = { ...shapes, ...animals, ...food, ...things };
