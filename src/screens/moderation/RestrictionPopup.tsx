import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { AppModal } from '#/components/overlay/AppModal';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { setRestriction, useRestriction, type Restriction } from '#/lib/restriction';
import { serverTime } from '#/lib/serverTime';
import { exitApp } from '#/platform/exitApp';
import { timeLeft } from './timeLeft';

/** The wall before an account that is suspended or on a time-out. It offers nothing but to close the app. */
export function RestrictionPopup() {
  const restriction = useRestriction();
  return (
    <AppModal visible={restriction !== null} wall statusBarTranslucent onRequestClose={exitApp}>
      {restriction && <Wall restriction={restriction} />}
    </AppModal>
  );
}

function Wall({ restriction }: { restriction: Restriction }) {
  const theme = useTheme();
  const isSuspended = restriction.kind === 'suspended';
  return (
    <ScrollView style={{ backgroundColor: theme.bg }} contentContainerStyle={styles.wall}>
      <View style={styles.column}>
        <View style={[styles.disc, { backgroundColor: theme.notify }]}>
          <Icon name="clock" size={32} color="#ffffff" />
        </View>
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          {isSuspended ? 'Your account is suspended' : 'Your account is on a time-out'}
        </Text>
        <Text style={[styles.line, { color: theme.text2 }]}>
          {isSuspended
            ? 'You broke the community rules, so this account can no longer be used.'
            : "You can't use Kivo until the time-out ends."}
        </Text>
        {!!restriction.reason && (
          <View style={[styles.reason, { backgroundColor: theme.card }]}>
            <Text style={[styles.label, { color: theme.text3 }]}>REASON</Text>
            <Text style={[styles.words, { color: theme.text }]}>{restriction.reason}</Text>
          </View>
        )}
        {restriction.kind === 'timeout' && <Countdown until={restriction.until} />}
        <Touchable onPress={exitApp} style={[styles.button, { backgroundColor: theme.primary }]}>
          <Text style={styles.buttonText}>OK, close the app</Text>
        </Touchable>
      </View>
    </ScrollView>
  );
}

/** The time-out that has run out takes the wall away. */
function Countdown({ until }: { until: number }) {
  const theme = useTheme();
  const [now, setNow] = useState(serverTime);
  useEffect(() => {
    const timer = setInterval(() => {
      setNow(serverTime());
      if (until * 1000 <= serverTime()) setRestriction(null);
    }, 1000);
    return () => clearInterval(timer);
  }, [until]);
  return <Text style={[styles.left, { color: theme.text }]}>{`Time left: ${timeLeft(until, now)}`}</Text>;
}

const styles = StyleSheet.create({
  wall: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  column: { width: '100%', maxWidth: 340, alignItems: 'center' },
  disc: { width: 64, height: 64, borderRadius: 32, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: 22, fontWeight: '800', textAlign: 'center', marginTop: 22 },
  line: { fontSize: 15, lineHeight: 22, textAlign: 'center', marginTop: 10 },
  reason: { alignSelf: 'stretch', borderRadius: 16, padding: 16, marginTop: 22 },
  label: { fontSize: 11.5, fontWeight: '700', letterSpacing: 0.6 },
  words: { fontSize: 15, lineHeight: 21, marginTop: 6 },
  left: { fontSize: 16, fontWeight: '700', fontVariant: ['tabular-nums'], marginTop: 22 },
  button: {
    alignSelf: 'stretch',
    alignItems: 'center',
    borderRadius: 26,
    paddingVertical: 15,
    marginTop: 28,
  },
  buttonText: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
});
