import { IconButton } from '../IconButton';

interface Props {
  onPress: (() => void) | undefined;
  size?: number;
  iconSize?: number;
  hitSlop?: number;
  color?: string;
}

/** Stands at the left end of a page's header. */
export function BackButton({ hitSlop, ...props }: Props) {
  return <IconButton icon="chevron-left" label="Back" strokeWidth={2} givesWay reach={hitSlop} {...props} />;
}
