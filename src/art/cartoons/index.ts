import { creatures } from './creatures';
import { effects } from './effects';
import { kids } from './kids';
import { ninjas } from './ninja';
import { props } from './props';
import { pips } from './pip';

/** Cartoon figures, their props and effects, in up to three colours, around the origin. */
export const T = { ...pips, ...kids, ...ninjas, ...creatures, ...props, ...effects };
