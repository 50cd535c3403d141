import * as check from '../check';
import type { Core } from '../core';
import { refuse } from '../refusal';
import { readEmail, readPhone } from './address';

/** A method is switched on for the very address that the code went to, and off with a code sent there. */
export function secondFactor({ route, db, proofs }: Core): void {
  route('/auth/2fa/email/setup', ({ me, body }) => {
    const email = readEmail(check.text(body.email, 'Your email'));
    refuseWhenOn(me.twofa_email);
    proofs.sendCode({ purpose: 'email 2fa on', owner: me.id, address: email });
    return { email };
  });
  route('/auth/2fa/email/enable', ({ me, body, network }) => {
    const email = readEmail(check.text(body.email, 'Your email'));
    refuseWhenOn(me.twofa_email);
    proofs.checkCode({ purpose: 'email 2fa on', owner: me.id, address: email }, readCode(body.code), network);
    db.run('UPDATE accounts SET twofa_email = ? WHERE id = ?', email, me.id);
  });
  route('/auth/2fa/email/disable/start', ({ me }) => {
    const email = me.twofa_email ?? refuseWhenOff();
    proofs.sendCode({ purpose: 'email 2fa off', owner: me.id, address: email });
    return { email };
  });
  route('/auth/2fa/email/disable', ({ me, body, network }) => {
    const address = me.twofa_email ?? refuseWhenOff();
    proofs.checkCode({ purpose: 'email 2fa off', owner: me.id, address }, readCode(body.code), network);
    db.run('UPDATE accounts SET twofa_email = NULL WHERE id = ?', me.id);
  });

  route('/auth/2fa/sms/setup', ({ me, body }) => {
    const phone = readPhone(check.text(body.phone, 'Your mobile number'));
    refuseWhenOn(me.twofa_phone);
    proofs.sendCode({ purpose: 'sms 2fa on', owner: me.id, address: phone });
    return { phone };
  });
  route('/auth/2fa/sms/enable', ({ me, body, network }) => {
    const phone = readPhone(check.text(body.phone, 'Your mobile number'));
    refuseWhenOn(me.twofa_phone);
    proofs.checkCode({ purpose: 'sms 2fa on', owner: me.id, address: phone }, readCode(body.code), network);
    db.run('UPDATE accounts SET twofa_phone = ? WHERE id = ?', phone, me.id);
  });
  route('/auth/2fa/sms/disable-start', ({ me }) => {
    const phone = me.twofa_phone ?? refuseWhenOff();
    proofs.sendCode({ purpose: 'sms 2fa off', owner: me.id, address: phone });
    return { phone };
  });
  route('/auth/2fa/sms/disable', ({ me, body, network }) => {
    const address = me.twofa_phone ?? refuseWhenOff();
    proofs.checkCode({ purpose: 'sms 2fa off', owner: me.id, address }, readCode(body.code), network);
    db.run('UPDATE accounts SET twofa_phone = NULL WHERE id = ?', me.id);
  });

  // Authenticator apps are no longer offered; who has one can still leave it.
  route('/auth/2fa/disable', ({ me, body, network }) => {
    const secret = me.totp_secret ?? refuseWhenOff();
    proofs.checkTotp(me.id, secret, readCode(body.code), network);
    db.run('UPDATE accounts SET totp_secret = NULL WHERE id = ?', me.id);
  });
}

function readCode(value: unknown): string {
  return check.text(value, 'The code');
}

function refuseWhenOn(address: string | null): void {
  if (address !== null) refuse(409, 'That is switched on already. Switch it off first.');
}

function refuseWhenOff(): never {
  return refuse(409, 'That is switched off already');
}
