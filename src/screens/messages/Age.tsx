import { useTimed } from '#/components/useTimed';
import { ageText } from '#/lib/ageText';

/** How long ago it was. Draws again only when that reads differently. */
export function Age({ at }: { at: number }) {
  return useTimed(() => ageText(at));
}
