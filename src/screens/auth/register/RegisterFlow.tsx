import { Fragment, type ReactNode } from 'react';
import { AuthNav, AuthScreen, Note, Progress } from '#/components/form';
import { DoubleTapShield } from '#/components/overlay/DoubleTapShield';
import type { AuthPageProps } from '../AuthNavigator';
import { avatarStep } from './avatarStep';
import {
  birthdayStep,
  codeStep,
  contactStep,
  doneStep,
  inviteStep,
  nameStep,
  passwordStep,
  usernameStep,
} from './steps';
import { STEPS, useRegister, type Register, type StepId } from './useRegister';
import { useUsernameCheck } from './useUsernameCheck';

/** The bar stands at the number of steps already taken, out of all but the closing one. */
const PROGRESS_TOTAL = STEPS.length - 1;

/** The steps hand over their parts, not a component, so that the page can let each part rise in its turn. */
const CONTENT: Record<Exclude<StepId, 'username'>, (flow: Register) => ReactNode> = {
  name: nameStep,
  birthday: birthdayStep,
  contact: contactStep,
  code: codeStep,
  invite: inviteStep,
  password: passwordStep,
  avatar: avatarStep,
  done: doneStep,
};

export function RegisterFlow(props: AuthPageProps) {
  const flow = useRegister(props);
  const { step } = flow;
  const username = useUsernameCheck(flow.client, flow.form.username, step === 'username');
  const isBeforeAccount = step !== 'avatar' && step !== 'done';
  return (
    <AuthScreen scroll={isBeforeAccount}>
      <AuthNav onBack={isBeforeAccount ? flow.back : undefined} />
      {isBeforeAccount && <Progress step={STEPS.indexOf(step)} total={PROGRESS_TOTAL} />}
      <Fragment key={step}>
        {step === 'username' ? usernameStep(flow, username) : CONTENT[step](flow)}
      </Fragment>
      {isBeforeAccount && <Note>By signing up you agree to our Terms and Privacy Policy.</Note>}
      <DoubleTapShield key={`before ${step}`} />
    </AuthScreen>
  );
}
