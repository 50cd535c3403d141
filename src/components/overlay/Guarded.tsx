import { useEffect, useState, type ReactNode } from 'react';
import { HandBack } from './HandBack';

const AGAIN_MS = 1000;

interface Props {
  children: ReactNode;
  /** Ends what couldn't be drawn. */
  close?: () => void;
}

/** Around a host that stands beside all screens. What it can't draw is closed, and the next thing is drawn again. */
export function Guarded({ children, close }: Props) {
  const [failed, setFailed] = useState(false);
  useEffect(() => {
    if (!failed) return undefined;
    const timer = setTimeout(() => setFailed(false), AGAIN_MS);
    return () => clearTimeout(timer);
  }, [failed]);
  function onError(error: unknown) {
    console.error('HOST CRASH:', error instanceof Error ? error.message : error);
    setFailed(true);
    close?.();
  }
  return failed ? null : <HandBack onError={onError}>{children}</HandBack>;
}
