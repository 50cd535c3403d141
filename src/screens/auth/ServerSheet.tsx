import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { findServer } from '#/api/findServer';
import { Field, PrimaryButton } from '#/components/form';
import { Sheet } from '#/components/sheets/Sheet';
import { useTheme } from '#/components/theme';
import { useAction } from '#/lib/useAction';

interface FormProps {
  /** The address in use. */
  address: string;
  /** Choosing another server logs out the accounts that are still on the phone. */
  logsOut?: boolean;
  /** Gets the address at which a server of this app has answered. */
  onFound: (address: string) => void;
}

/** Asks which server the app belongs to. */
export function ServerSheet({ open, onClose, ...form }: FormProps & { open: boolean; onClose: () => void }) {
  return (
    <Sheet open={open} onClose={onClose} title="Your server" bottom>
      <Form {...form} />
    </Sheet>
  );
}

function Form({ address, logsOut = false, onFound }: FormProps) {
  const theme = useTheme();
  const { busy, error, setError, run } = useAction();
  const [typed, setTyped] = useState(address);
  const connect = () =>
    run(async (isHere) => {
      const found = await findServer(typed);
      if (isHere()) onFound(found);
    });
  return (
    <View style={styles.form}>
      <Text style={[styles.words, { color: theme.text2 }]}>
        The address of the computer that runs Kivo.
        {logsOut && ' At another one, the accounts on this phone have to log in again.'}
      </Text>
      <Field
        accessibilityLabel="Address"
        placeholder="192.168.1.20:8787"
        value={typed}
        onChangeText={(text) => {
          setError('');
          setTyped(text);
        }}
        onSubmitEditing={() => typed.trim() && void connect()}
        hint={error}
        hintKind="bad"
        autoFocus
        autoCapitalize="none"
        autoCorrect={false}
        keyboardType="url"
        returnKeyType="go"
        submitBehavior="submit"
        style={[styles.field, { backgroundColor: theme.group }]}
      />
      <PrimaryButton title="Connect" onPress={() => void connect()} loading={busy} disabled={!typed.trim()} />
    </View>
  );
}

const styles = StyleSheet.create({
  form: { paddingHorizontal: 6 },
  field: { borderRadius: 15 },
  words: { fontSize: 14, lineHeight: 20, textAlign: 'center', marginBottom: 18 },
});
