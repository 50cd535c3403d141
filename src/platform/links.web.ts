import { Unavailable } from './unavailable';

/** A page can't learn whether an app is installed, and an address such as "javascript:" must never run. */
const OPENS = /^(https?|mailto|tel|sms):/i;

export async function canOpenLink(address: string): Promise<boolean> {
  return OPENS.test(address);
}

export async function openLink(address: string): Promise<void> {
  if (!OPENS.test(address)) throw new Unavailable('Other apps are');
  const link = document.createElement('a');
  link.href = address;
  link.rel = 'noopener noreferrer';
  if (/^http/i.test(address)) link.target = '_blank';
  link.click();
}
