import { useEffect, useEffectEvent, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { Field, type FieldProps } from './kit';

export const CODE_LENGTH = 6;

export function digitsOf(text: string): string {
  return text.replace(/\D/g, '');
}

/** The field of a 6-digit code: pasted, typed, or filled in by the keyboard from the message. */
export function CodeField(props: FieldProps) {
  return (
    <Field
      placeholder="6-digit code"
      keyboardType="number-pad"
      autoComplete="one-time-code"
      textContentType="oneTimeCode"
      autoFocus
      style={styles.code}
      {...props}
    />
  );
}

/**
 * Sends a code once when its sixth character is there: an edited code is sent again, an unchanged one is not.
 * Looks again when `stage` changes. The answer forgets what was sent.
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

const styles = StyleSheet.create({ code: { fontSize: 18, letterSpacing: 8, textAlign: 'center' } });
