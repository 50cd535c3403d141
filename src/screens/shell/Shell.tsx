import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { Session } from '#/sessionStore';

interface Props {
  session: Session;
  onLogout: () => void;
}

export function Shell({ session, onLogout }: Props) {
  return (
    <View style={styles.page}>
      <Text style={styles.name}>{session.user.name}</Text>
      <Text style={styles.handle}>@{session.user.username}</Text>
      <Pressable accessibilityRole="button" onPress={onLogout} style={styles.button}>
        <Text style={styles.buttonText}>Log out</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8 },
  name: { color: '#ffffff', fontSize: 24, fontWeight: '700' },
  handle: { color: '#a0a0a8', fontSize: 15 },
  button: {
    marginTop: 24,
    paddingHorizontal: 24,
    paddingVertical: 12,
    borderRadius: 22,
    backgroundColor: '#26262c',
  },
  buttonText: { color: '#ffffff', fontSize: 16 },
});
