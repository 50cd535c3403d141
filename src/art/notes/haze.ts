import { coverDoc, oval, radial } from '../svg';
import { CH, CW } from './types';

/** A breath of a scene's paper over its middle: words lie on it, and the figures stay in sight around them. */
export function haze(paper: string): string {
  const light = radial('h', [[0, paper, 0.62], [0.6, paper, 0.48], [1, paper, 0]]); // prettier-ignore
  return coverDoc(CW, CH, light, oval(CW / 2, CH / 2, CW / 2, CH / 2.4, 'url(#h)'));
}
