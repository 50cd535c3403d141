import { useEffect, useRef, useState, type ReactNode } from 'react';
import { Animated, Easing, Text, View, type EasingFunction } from 'react-native';
import {
  AuthScreen,
  Foot,
  FootText,
  GhostButton,
  LinkButton,
  PrimaryButton,
  Rise,
  Spacer,
} from '#/components/form';
import { measureInFrame } from '#/components/measure';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { NATIVE } from '#/platform/motion';
import { frameSize } from '#/platform/window';
import { FormingMark } from '#/screens/intro/LogoSprites';
import type { AuthPage } from './AuthNavigator';
import { Brand, brandStyles } from './Brand';
import { ServerSheet } from './ServerSheet';
import type { ServerChoice } from './useServer';

interface Props {
  go: (page: AuthPage) => void;
  /** The logo forms in the middle of the screen and settles into its place. Read when the page opens. */
  intro: boolean;
  /** Given where the user says which server the app belongs to. */
  server?: ServerChoice | null;
}

interface FormProps {
  go: (page: AuthPage) => void;
  /** Stands at the lower edge. */
  children?: ReactNode;
}

const TAG = 'Say it out loud.';
const CREATE = 'Create account';
const LOG_IN = 'I already have an account';

export function WelcomeScreen({ go, intro, server = null }: Props) {
  const [withIntro] = useState(intro);
  /** The page that follows once the user has chosen a server; null while the sheet for that is closed. */
  const [next, setNext] = useState<AuthPage | null>(null);
  const Form = withIntro ? WelcomeIntro : WelcomeForm;
  const chosen = server?.chosen ?? null;

  async function settle(address: string) {
    await server?.choose(address);
    setNext(null);
    if (next && next !== 'welcome') go(next);
  }
  return (
    <>
      <Form go={server && !chosen ? setNext : go}>
        {server && (
          <Rise delay={withIntro ? INTRO_MS : 0}>
            <Foot>
              {chosen && <FootText>{chosen.replace(/^https?:\/\//i, '')}</FootText>}
              <LinkButton
                title={chosen ? 'Change server' : 'Choose your server'}
                onPress={() => setNext('welcome')}
              />
            </Foot>
          </Rise>
        )}
      </Form>
      {server && (
        <ServerSheet
          open={next !== null}
          onClose={() => setNext(null)}
          address={chosen ?? ''}
          logsOut={server.logsOut}
          onFound={(address) => void settle(address)}
        />
      )}
    </>
  );
}

function WelcomeForm({ go, children }: FormProps) {
  return (
    <AuthScreen scroll={false}>
      <Brand tag={TAG} />
      <PrimaryButton title={CREATE} onPress={() => go('register')} />
      <GhostButton title={LOG_IN} onPress={() => go('login')} style={{ marginTop: 10 }} />
      <Spacer />
      {children}
    </AuthScreen>
  );
}

const cubicOut = Easing.out(Easing.cubic);
const drop = Easing.out(Easing.back(1.2));
/** When each part of the intro starts, how long it takes, and along which curve; in milliseconds. */
const PARTS = {
  dot: [0, 180, cubicOut],
  ring: [180, 380, Easing.inOut(Easing.cubic)],
  settle: [560, 440, Easing.bezier(0.4, 0, 0.2, 1)],
  word: [760, 400, cubicOut],
  tag: [900, 330, cubicOut],
  create: [950, 380, drop],
  logIn: [1060, 380, drop],
} satisfies Record<string, [number, number, EasingFunction]>;
const INTRO_MS = 1440;
const LAYOUT_WAIT_MS = 60;
const DROP = 36;
/** Beyond a button's edges: its middle takes touches from the first moment of its way down. */
const DROP_REACH = 10;

function WelcomeIntro({ go, children }: FormProps) {
  const theme = useTheme();
  const mark = useRef<View>(null);
  const started = useRef(false);
  const [lift, setLift] = useState(0);
  const values = {
    dot: useAnimatedValue(0),
    ring: useAnimatedValue(0),
    settle: useAnimatedValue(0),
    word: useAnimatedValue(0),
    tag: useAnimatedValue(0),
    create: useAnimatedValue(0),
    logIn: useAnimatedValue(0),
  };

  async function start() {
    const box = await measureInFrame(mark.current);
    if (!box || started.current) return;
    started.current = true;
    setLift(frameSize().height / 2 - (box.y + box.h / 2));
    const names = Object.keys(PARTS) as (keyof typeof PARTS)[];
    Animated.parallel(
      names.map((name) => {
        const [delay, duration, easing] = PARTS[name];
        return Animated.timing(values[name], {
          toValue: 1,
          delay,
          duration,
          easing,
          useNativeDriver: NATIVE,
        });
      }),
    ).start();
  }
  useEffect(() => {
    const timer = setTimeout(() => void start(), LAYOUT_WAIT_MS);
    return () => clearTimeout(timer);
    // The intro plays once, whatever is drawn again.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, []);

  const { dot, ring, settle, word, tag, create, logIn } = values;
  const from = (value: Animated.Value, start: number) =>
    value.interpolate({ inputRange: [0, 1], outputRange: [start, 0] });
  const dropping = (value: Animated.Value) => ({
    opacity: fadeOf(value),
    transform: [{ translateY: from(value, -DROP) }],
    // Touches count where a button will stand: on their way the buttons lie over one another.
    pointerEvents: 'none' as const,
  });
  return (
    <AuthScreen scroll={false}>
      <View style={brandStyles.block}>
        <View ref={mark} collapsable={false} onLayout={() => void start()}>
          <Animated.View
            style={{
              transform: [
                { translateY: from(settle, lift) },
                { scale: settle.interpolate({ inputRange: [0, 1], outputRange: [1.6, 1] }) },
              ],
            }}
          >
            <FormingMark size={52} dot={dot} ring={ring} />
          </Animated.View>
        </View>
        <Animated.View style={{ opacity: word, transform: [{ translateX: from(word, 70) }] }}>
          <Text style={[brandStyles.word, { color: theme.text }]}>Kivo</Text>
        </Animated.View>
        <Animated.View style={{ opacity: tag, transform: [{ translateY: from(tag, -14) }] }}>
          <Text style={[brandStyles.tag, { color: theme.text2 }]}>{TAG}</Text>
        </Animated.View>
      </View>
      <View>
        <PrimaryButton
          title={CREATE}
          onPress={() => go('register')}
          entrance={dropping(create)}
          reach={DROP_REACH}
        />
      </View>
      <View>
        <GhostButton
          title={LOG_IN}
          onPress={() => go('login')}
          style={{ marginTop: 10 }}
          entrance={dropping(logIn)}
          reach={DROP_REACH}
        />
      </View>
      <Spacer />
      {children}
    </AuthScreen>
  );
}

/** The values swing past 1; the opacity stops there. */
function fadeOf(value: Animated.Value) {
  return value.interpolate({ inputRange: [0, 1], outputRange: [0, 1], extrapolate: 'clamp' });
}
