/*
 * Shows the parts of the sign-in forms one by one, then whole screens in a frame the size of a
 * small phone. The parts get fixed props or a little local state, and their handlers do nothing
 * unless a sample needs to change. Whole screens pass through onSmallPhone, which turns a ready
 * element into a component for `draw`. The welcome screen that asks for a server has its own
 * component, because it must remember the address chosen.
 */
import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  AuthNav,
  ErrorText,
  Field,
  FieldAction,
  Foot,
  FootText,
  GhostButton,
  Heading,
  LinkButton,
  Note,
  PrimaryButton,
  Progress,
  Sub,
} from '#/components/form';
import { AuthNavigator } from '#/screens/auth/AuthNavigator';
import { Brand } from '#/screens/auth/Brand';
import { ForgotScreen } from '#/screens/auth/ForgotScreen';
import { LoginScreen } from '#/screens/auth/LoginScreen';
import { StrengthMeter } from '#/screens/auth/StrengthMeter';
import { WelcomeScreen } from '#/screens/auth/WelcomeScreen';
import { BothThemes } from '../BothThemes';
import type { GalleryPage } from '../types';

/**
 * Fills the handlers that the samples must be given, so pressing those buttons and links leads
 * nowhere.
 */
const nothing = () => undefined;
/**
 * Spread into both the login and the reset screen, so a prop added here reaches the two of them.
 */
const pageProps = { go: nothing, onAuthed: nothing, serverUrl: '' };

/**
 * The values are defaults, not controlled ones, and the hints are fixed: typing in a field doesn't
 * change the hint under it.
 */
function Fields() {
  return (
    <BothThemes>
      <AuthNav onBack={nothing} />
      <Heading>A title</Heading>
      <Sub>What this page is for, in a sentence that may take a second line.</Sub>
      <Field placeholder="Empty" />
      <Field defaultValue="clara" hint="@clara is available" hintKind="ok" />
      <Field defaultValue="cl" hint="At least 3 characters." hintKind="bad" />
      <Field defaultValue="clara" hint="checking…" hintKind="dim" />
      <Field defaultValue="With an action" right={<FieldAction title="Show" onPress={nothing} />} />
    </BothThemes>
  );
}

function Buttons() {
  return (
    <BothThemes>
      <PrimaryButton title="Main action" onPress={nothing} />
      <PrimaryButton title="Off" onPress={nothing} disabled />
      <PrimaryButton title="Busy" onPress={nothing} loading />
      <GhostButton title="Second action" onPress={nothing} style={styles.below} />
      <Foot>
        <FootText>New here? </FootText>
        <LinkButton title="Create account" onPress={nothing} />
      </Foot>
      <Foot>Plain words</Foot>
      <Note>A small note.</Note>
    </BothThemes>
  );
}

function Steps() {
  // Starts at 3 and climbs to 8, where (8 + 1) % 9 gives 0. The nine values cover the bar from no
  // steps to all eight, so the modulus must stay one above `total`.
  const [step, setStep] = useState(3);
  return (
    <BothThemes>
      <Progress step={step} total={8} />
      <GhostButton title="Further" onPress={() => setStep((step + 1) % 9)} />
    </BothThemes>
  );
}

/**
 * ErrorText stays mounted while its text goes from empty to set and back, which shows how it copes
 * with a change and not just with a first draw.
 */
function Failure() {
  const [error, setError] = useState('');
  return (
    <>
      <GhostButton title="Fail" onPress={() => setError('That code is wrong.')} />
      <GhostButton title="Begin again" onPress={() => setError('')} style={styles.below} />
      <ErrorText>{error}</ErrorText>
    </>
  );
}

/**
 * Each password is also the React key of its meter, so no two may be equal.
 */
const PASSWORDS = ['', 'river1', 'password1', 'riverstone', 'river stone', 'River-stone', 'River-stone-42'];

function Strengths() {
  return (
    <BothThemes>
      {PASSWORDS.map((password) => (
        <StrengthMeter key={password} password={password} />
      ))}
    </BothThemes>
  );
}

/**
 * The element is made once, when the page is loaded, and the same one is returned on every render.
 * Its props therefore never change; a screen that depends on state needs a component of its own,
 * as Unserved is.
 */
function onSmallPhone(screen: ReactNode) {
  return function Screen() {
    return <View style={styles.phone}>{screen}</View>;
  };
}

/**
 * Starts with no address. Choosing one stores it here and hands it back to the screen through
 * `server`, which closes the loop without any real server. The setter is wrapped in an async
 * function so that the screen gets a promise.
 */
function Unserved() {
  const [chosen, choose] = useState<string | null>(null);
  return (
    <View style={styles.phone}>
      <WelcomeScreen
        go={nothing}
        intro={false}
        server={{ chosen, choose: async (address) => choose(address) }}
      />
    </View>
  );
}

export const page: GalleryPage = {
  title: 'auth',
  items: [
    { name: 'fields', draw: Fields },
    { name: 'buttons', draw: Buttons },
    { name: 'progress', draw: Steps },
    { name: 'error', draw: Failure },
    { name: 'strength', draw: Strengths },
    { name: 'brand', draw: () => <Brand tag="Say it out loud." /> },
    { name: 'welcome', draw: onSmallPhone(<WelcomeScreen go={nothing} intro={false} />) },
    { name: 'welcome without a server', draw: Unserved },
    { name: 'log in', draw: onSmallPhone(<LoginScreen {...pageProps} />) },
    { name: 'password reset', draw: onSmallPhone(<ForgotScreen {...pageProps} />) },
    {
      name: 'over a signed-in app',
      draw: onSmallPhone(<AuthNavigator onAuthed={nothing} onCancel={nothing} />),
    },
  ],
};

/**
 * The frame has a fixed size and cuts off what runs over it, so a layout too tall for 640 shows up
 * as clipped.
 */
const styles = StyleSheet.create({
  below: { marginTop: 10 },
  phone: { width: 340, height: 640, overflow: 'hidden' },
});
