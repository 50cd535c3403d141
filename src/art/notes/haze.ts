import { defs, disc, radial } from '../svg';

/** A breath of a scene's paper behind the words, as wide and high as its box, so that no pattern makes them unreadable. Figures stand before it. */
export function haze(paper: string): string {
  const light = radial('h', [[0, paper, 0.66], [0.72, paper, 0.58], [1, paper, 0]]); // prettier-ignore
  return (
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" preserveAspectRatio="none">' +
    `${defs(light)}${disc(50, 50, 50, 'url(#h)')}</svg>`
  );
}
