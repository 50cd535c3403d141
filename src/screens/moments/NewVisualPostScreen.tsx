import { NewMoment, type NewMomentProps } from './composer/NewMoment';

/** Every opening starts empty. */
export function NewVisualPostScreen({ open, ...rest }: NewMomentProps & { open: boolean }) {
  return open ? <NewMoment {...rest} /> : null;
}
