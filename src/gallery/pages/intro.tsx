import { useEffect, useState } from 'react';
import { Animated, Easing, Pressable, StyleSheet, Text, View } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useStore } from '#/lib/store';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import type { LaunchPhase } from '#/lib/updates/updates';
import { Root } from '#/Root';
import { Intro } from '#/screens/intro/LaunchIntro';
import { REST } from '#/screens/intro/logoGeometry';
import { FormingMark, KivoWrite } from '#/screens/intro/LogoSprites';
import { RoamFx } from '#/screens/intro/RoamFx';
import { roamPath } from '#/screens/intro/roamPath';
import { BrandMark } from '#/screens/shell/Wordmark';
import { addAnotherAccount, logout, switchAccount } from '#/session/accounts';
import { accountsState } from '#/session/state';
import type { GalleryPage } from '../types';

const WINDOW = { width: 340, height: 600 };

export const page: GalleryPage = {
  title: 'intro',
  items: [
    { name: 'the accounts of this phone', draw: () => <Accounts /> },
    { name: 'the mark forms', draw: () => <Forming /> },
    { name: 'the word is written', draw: () => <Writing /> },
    { name: 'an update at launch', draw: () => <Update /> },
    { name: 'around the roaming dot', draw: () => <Roaming /> },
  ],
};

/** The whole app, with buttons for what its pages do to accounts. */
function Accounts() {
  const accounts = useStore(accountsState, (state) => state.accounts) ?? [];
  const actions = [
    ...accounts.map((account) => ({
      title: `Switch to @${account.user.username}`,
      act: () => switchAccount(account),
    })),
    { title: 'Add an account', act: addAnotherAccount },
    { title: 'Log out', act: () => logout() },
  ];
  return (
    <>
      <View style={styles.row}>
        {actions.map(({ title, act }) => (
          <Pressable key={title} accessibilityRole="button" onPress={act} style={styles.action}>
            <Text style={styles.actionText}>{title}</Text>
          </Pressable>
        ))}
      </View>
      <View style={styles.app}>
        <Root />
      </View>
    </>
  );
}

const STAGES = [0, 0.25, 0.5, 0.75, 1];

function Forming() {
  const shown = useAnimatedValue(1);
  const progress = useLoop(1500);
  return (
    <View style={styles.row}>
      {STAGES.map((stage) => (
        <Still key={stage} at={stage} draw={(ring) => <FormingMark dot={shown} ring={ring} />} />
      ))}
      <FormingMark size={84} dot={shown} ring={progress} />
      <BrandMark size={52} />
    </View>
  );
}

function Writing() {
  const progress = useLoop(1500);
  return (
    <View style={styles.row}>
      {STAGES.map((stage) => (
        <Still key={stage} at={stage} draw={(value) => <KivoWrite width={100} progress={value} />} />
      ))}
      <KivoWrite progress={progress} />
    </View>
  );
}

/** The intro leaves a second after it has come, so a download begins with a fresh one. */
function Update() {
  const [{ launch, phase }, setState] = useState({ launch: 0, phase: 'checking' as LaunchPhase });
  const { height } = useFrameSize();
  return (
    <View style={{ height }}>
      <Intro key={launch} phase={phase} />
      <View style={[styles.row, styles.over]}>
        {(['downloading', 'arrive', 'ready'] as const).map((next) => (
          <Pressable
            key={next}
            accessibilityRole="button"
            onPress={() => setState({ launch: next === 'downloading' ? launch + 1 : launch, phase: next })}
            style={styles.action}
          >
            <Text style={styles.actionText}>{next}</Text>
          </Pressable>
        ))}
      </View>
    </View>
  );
}

function Roaming() {
  const [path] = useState(() => roamPath(WINDOW.width, WINDOW.height));
  const roam = useLoop(path.T.at(-1) ?? 0, path.T.at(-1));
  const shown = useAnimatedValue(1);
  return (
    <View style={[WINDOW, styles.window]}>
      <RoamFx roam={roam} path={path} fx={shown} win={WINDOW} rest={REST} />
    </View>
  );
}

function Still({ at, draw }: { at: number; draw: (value: Animated.Value) => React.ReactNode }) {
  return draw(useAnimatedValue(at));
}

function useLoop(duration: number, toValue = 1): Animated.Value {
  const value = useAnimatedValue(0);
  useEffect(() => {
    const run = Animated.timing(value, { toValue, duration, easing: Easing.linear, useNativeDriver: NATIVE });
    const loop = Animated.loop(run);
    loop.start();
    return () => loop.stop();
  }, [value, toValue, duration]);
  return value;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12, backgroundColor: '#0a0b0f' },
  action: { padding: 8, borderRadius: 10, backgroundColor: '#333335' },
  actionText: { color: '#ffffff' },
  app: { height: 600, overflow: 'hidden' },
  over: { zIndex: 2 },
  window: { backgroundColor: '#0a0b0f' },
});
