import type { Core, Family } from '../core';
import { emailChange } from './email';
import { logIn } from './logIn';
import { passwords } from './password';
import { secondFactor } from './secondFactor';
import { signedInSessions } from './signedIn';
import { signUp } from './signUp';
import { usernameChange } from './username';

export const auth: Family = {
  routes(core: Core) {
    signUp(core);
    logIn(core);
    signedInSessions(core);
    passwords(core);
    secondFactor(core);
    emailChange(core);
    usernameChange(core);
  },
};
