import { refuse } from '../refusal';

/** An Indian mobile number as its ten digits; null for anything else. */
export function phoneIn(text: string): string | null {
  const digits = text.replace(/[\s()-]/g, '').replace(/^(\+?91|0)(?=\d{10}$)/, '');
  return /^[6-9]\d{9}$/.test(digits) ? digits : null;
}

export function emailIn(text: string): string | null {
  const address = text.trim().toLowerCase();
  return address.length <= 254 && /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(address) ? address : null;
}

export function readPhone(text: string): string {
  return phoneIn(text) ?? refuse(400, 'Enter a 10-digit Indian mobile number');
}

export function readEmail(text: string): string {
  return emailIn(text) ?? refuse(400, "That doesn't look like an email address");
}

/** Shows just enough for the owner to recognise it. */
export function maskEmail(address: string): string {
  const [name = '', host = ''] = address.split('@');
  return `${name.slice(0, 1)}•••@${host}`;
}

export function maskPhone(digits: string): string {
  return `••••••${digits.slice(-4)}`;
}
