import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';

type Field = 'caption' | 'tags';

/** Between the field and the keyboard. */
const CLEAR = 70;

/** Scrolls the field that is typed in above the keyboard. */
export function useFieldInSight(keyboard: number) {
  const list = useRef<ScrollView>(null);
  const at = useRef({ y: 0, height: 0, form: 0 });
  const [ends, setEnds] = useState<Record<Field, number>>({ caption: 0, tags: 0 });
  const [field, setField] = useState<Field | null>(null);

  const end = field ? ends[field] : 0;

  const show = useEffectEvent(() => {
    if (!field || keyboard === 0) return;
    const { y, height, form } = at.current;
    const wanted = form + end + CLEAR - (height - keyboard);
    if (wanted > y) list.current?.scrollTo({ y: wanted });
  });
  useEffect(() => {
    // The room for the keyboard is laid out first.
    const frame = requestAnimationFrame(() => show());
    return () => cancelAnimationFrame(frame);
  }, [field, keyboard, end]);

  return {
    enter: setField,
    scroll: {
      ref: list,
      scrollEventThrottle: 32,
      onScroll: ({ nativeEvent }: { nativeEvent: { contentOffset: { y: number } } }) => {
        at.current.y = nativeEvent.contentOffset.y;
      },
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => {
        at.current.height = nativeEvent.layout.height;
      },
    },
    form: {
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => {
        at.current.form = nativeEvent.layout.y;
      },
    },
    place: (name: Field) => ({
      onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
        setEnds((now) => ({ ...now, [name]: layout.y + layout.height }));
      },
    }),
  };
}
