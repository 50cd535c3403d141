import { useState } from 'react';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { useBack } from '#/lib/backLayers';
import { goesByKeys } from '#/platform/focus';
import { written } from '#/shared/written';
import { useSaying } from './useComments';

/** The field below a story. The story waits for it, or the words would stand below the next one. */
export function useStoryField(open: boolean, about: string) {
  const field = useSaying(open, about);
  const hasWords = written(field.saying.text) !== '';
  const hasKeyboard = useKeyboardHeight() > 0;
  const [author, setAuthor] = useState<'away' | 'here' | 'at keyboard'>('away');
  // From then on a phone's keyboard alone tells: sent away, it leaves the focus in the field.
  if (author === 'here' && hasKeyboard) setAuthor('at keyboard');
  useBack(hasWords, () => {
    if (author === 'here') setAuthor('away');
    field.write('');
  });
  return {
    ...field,
    hasWords,
    /** Somebody thinks about their first word, or has deleted what they wrote. */
    isAwaited: author === 'here' || (author === 'at keyboard' && hasKeyboard),
    focusEvents: {
      // Whoever goes by keys only passes through it.
      onFocus: () => setAuthor(goesByKeys() ? 'away' : 'here'),
      onBlur: () => setAuthor('away'),
    },
  };
}

export type StoryField = ReturnType<typeof useStoryField>;
