import { useEffect, useEffectEvent, useRef } from 'react';

export const CODE_LENGTH = 6;

export function digitsOf(text: string): string {
  return text.replace(/\D/g, '');
}

/**
 * Sends a code once when its sixth character is there: an edited code is sent again, an unchanged one is not.
 * Checks the code again when `stage` changes. The returned function forgets what was sent.
 */
export function useAutoSubmit(code: string, stage: unknown, ready: boolean, submit: () => void): () => void {
  const sent = useRef('');
  const offer = useEffectEvent(() => {
    if (code.length < CODE_LENGTH) sent.current = '';
    else if (ready && code !== sent.current) {
      sent.current = code;
      submit();
    }
  });
  useEffect(() => offer(), [code, stage]);
  return () => {
    sent.current = '';
  };
}
