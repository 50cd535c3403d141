import type { ComponentType } from 'react';
import { BothThemes } from './BothThemes';

/** An item of the gallery that holds its own state, once in each theme. */
export function inBothThemes(Item: ComponentType) {
  return function InBothThemes() {
    return (
      <BothThemes>
        <Item />
      </BothThemes>
    );
  };
}
