import { useEffect, useState, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { DoubleTapShield } from '#/components/overlay/DoubleTapShield';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import type { SessionReply } from '#/contract/auth';
import { useBack } from '#/lib/backLayers';
import { useCloseWithOthers } from '#/lib/overlayCount';
import { holdUpdates } from '#/lib/unsavedWork';
import { NATIVE } from '#/platform/motion';
import { SystemBars } from '#/platform/systemBars';
import { frameSize } from '#/platform/window';
import { ForgotScreen } from './ForgotScreen';
import { LoginScreen } from './LoginScreen';
import { RegisterFlow } from './register/RegisterFlow';
import { useServer } from './useServer';
import { WelcomeScreen } from './WelcomeScreen';

export type AuthPage = 'welcome' | 'login' | 'register' | 'forgot';

export interface AuthPageProps {
  go: (page: AuthPage) => void;
  /** Called once the new session is stored. */
  onAuthed: (reply: SessionReply) => void | Promise<void>;
  serverUrl: string;
}

interface Props {
  onAuthed: (reply: SessionReply) => void | Promise<void>;
  /** Given when the pages lie over a signed-in app, to add an account: then there is no welcome page. */
  onCancel?: () => void;
}

const ORDER: Record<AuthPage, number> = { welcome: 0, login: 1, register: 1, forgot: 2 };

export function AuthNavigator({ onAuthed, onCancel }: Props) {
  const theme = useTheme();
  const [{ page, forward, intro }, setPlace] = useState({
    page: (onCancel ? 'login' : 'welcome') as AuthPage,
    forward: true,
    intro: true,
  });
  const { serverUrl, choice } = useServer();

  function go(next: AuthPage) {
    if (next === 'welcome' && onCancel) return onCancel();
    setPlace((before) => ({
      page: next,
      forward: ORDER[next] >= ORDER[before.page],
      intro: before.intro && next === 'welcome',
    }));
  }
  // A reload would lose what is filled in while a code is fetched.
  const isFilling = page !== 'welcome';
  useEffect(() => (isFilling ? holdUpdates() : undefined), [isFilling]);
  useBack(onCancel !== undefined, () => (page === 'forgot' ? go('login') : onCancel?.()));
  useCloseWithOthers(onCancel !== undefined, () => onCancel?.());

  const props: AuthPageProps = { go, onAuthed, serverUrl };
  const withIntro = page === 'welcome' && intro;
  return (
    <View style={[styles.fill, { backgroundColor: theme.bg }]}>
      <SystemBars style={theme.isDark ? 'light' : 'dark'} />
      <Slide key={page} forward={forward} still={withIntro}>
        {page === 'welcome' && <WelcomeScreen go={go} intro={intro} server={choice} />}
        {page === 'login' && <LoginScreen {...props} />}
        {page === 'register' && <RegisterFlow {...props} />}
        {page === 'forgot' && <ForgotScreen {...props} />}
      </Slide>
      {!withIntro && <DoubleTapShield key={`before ${page}`} />}
    </View>
  );
}

interface SlideProps {
  forward: boolean;
  still: boolean;
  children: ReactNode;
}

/** A page comes in from the side that it lies on. */
function Slide({ forward, still, children }: SlideProps) {
  const shown = useAnimatedValue(still ? 1 : 0);
  useEffect(() => {
    const slide = Animated.timing(shown, {
      toValue: 1,
      duration: 340,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: NATIVE,
    });
    slide.start();
    return () => slide.stop();
  }, [shown]);
  const [from] = useState(() => (forward ? 1 : -1) * 0.25 * frameSize().width);
  const opacity = shown.interpolate({ inputRange: [0, 0.6], outputRange: [0, 1], extrapolate: 'clamp' });
  const translateX = shown.interpolate({ inputRange: [0, 1], outputRange: [from, 0] });
  return (
    <Animated.View style={[styles.fill, { opacity, transform: [{ translateX }] }]}>{children}</Animated.View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
