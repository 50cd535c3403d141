import type { RingArt } from '../kit';
import { eclipse, galaxy, neon, orbital } from './light';
import { dragon, fire, vines } from './living';
import { crown, crystal, infinity } from './metal';

/** By ring id. Ids come from other people's profiles, so an unknown one must find nothing. */
export const RING_ART: ReadonlyMap<string, RingArt> = new Map(
  Object.entries({ neon, orbital, crown, fire, vines, galaxy, crystal, dragon, infinity, eclipse }),
);
