import { useEffect, useEffectEvent } from 'react';
import { createBus } from '../store';

/** The ids of a theme and a font; null for what stays. */
type Look = [userId: string, theme: string | null, font: string | null];

const looks = createBus<Look>();

/** A direct chat has got another look elsewhere in the app: if it is open, it takes it over. */
export const emitChatLook = looks.emit;
export const onChatLook = looks.on;

export function useChatLookOf(
  userId: string,
  adopt: (look: { theme?: string; font?: string }) => void,
): void {
  const adopted = useEffectEvent(adopt);
  useEffect(
    () =>
      onChatLook((whose, theme, font) => {
        if (whose === userId) adopted({ theme: theme ?? undefined, font: font ?? undefined });
      }),
    [userId],
  );
}
