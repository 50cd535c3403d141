import type { DeletionMethod } from '#/contract/account';
import * as check from '../check';
import type { Family } from '../core';
import { endAccount, removeSomeOf } from '../people/standing';
import { refuse } from '../refusal';
import type { Account } from '../sessions';
import { isPassword } from './hash';

/** An account is deleted with a code of its second factor, or with the password where it has none. */
export const deletion: Family = {
  routes(core) {
    const { route, slowRoute, db, events, leftovers, limits, people, proofs } = core;
    leftovers.add('account', (id) => removeSomeOf(core, id));

    route('/account/delete/options', ({ me }) => ({ methods: methodsOf(me) }));

    route('/account/delete/send', ({ me, body }) => {
      const method = check.oneOf(body.method, ['email', 'sms'], 'The method');
      proofs.sendCode({ purpose: 'deletion', owner: me.id, address: addressOf(me, method) });
    });

    slowRoute('/account/delete', async ({ me, body, network }) => {
      const methods = methodsOf(me);
      if (methods.length === 0) {
        const password = check.text(body.password, 'Your password', { most: 1000 });
        const secret = `password ${me.id}`;
        limits.guess(secret, network);
        const isRight = await isPassword(password, me.password, network);
        if (!isRight || people.byId(me.id)?.password !== me.password)
          refuse(403, "That password isn't right");
        limits.guessed(secret, network);
      }
      db.write(() => {
        if (methods.length > 0)
          proveByCode(me, check.oneOf(body.method, methods, 'The method'), body.code, network);
        endAccount(core, me.id);
        events.release(me.id);
      });
    });

    function proveByCode(me: Account, method: DeletionMethod, value: unknown, network: string): void {
      const code = check.text(value, 'The code');
      if (method === 'totp' && me.totp_secret) proofs.checkTotp(me.id, me.totp_secret, code, network);
      else
        proofs.checkCode(
          { purpose: 'deletion', owner: me.id, address: addressOf(me, method) },
          code,
          network,
        );
    }
  },
};

function methodsOf({ totp_secret, twofa_email, twofa_phone }: Account): DeletionMethod[] {
  const on = { totp: totp_secret, email: twofa_email, sms: twofa_phone };
  return (['totp', 'email', 'sms'] as const).filter((method) => on[method] !== null);
}

function addressOf({ twofa_email, twofa_phone }: Account, method: DeletionMethod): string {
  return (method === 'email' ? twofa_email : twofa_phone) ?? refuse(409, 'That method is switched off');
}
