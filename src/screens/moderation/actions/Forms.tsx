import { ActivityIndicator, StyleSheet, Text, TextInput, View } from 'react-native';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useWriting } from '#/lib/useWriting';
import { written } from '#/shared/written';
import { amountOf, hoursOf, RESTRICT_PRESETS, RESTRICT_UNITS } from './timeOut';
import type { AdminActions } from './useAdminActions';

const LONGEST_REASON = 400;

const EMPTY = { reason: '', preset: 24, amount: '', unit: 1 };

/** What was typed and chosen stays while one goes from one form to another. `about` as in `useWriting`. */
export function useFormFields(about: string) {
  const [form, setForm, { send }] = useWriting(true, about, EMPTY);
  const fill = (changes: Partial<typeof EMPTY>) => setForm((held) => ({ ...held, ...changes }));
  return { ...form, fill, send };
}
type Fields = ReturnType<typeof useFormFields>;

interface FormProps {
  actions: AdminActions;
  fields: Fields;
  username: string;
  onFocus: () => void;
}

export function RestrictForm({ actions, fields, onFocus }: FormProps) {
  const theme = useTheme();
  const { reason, preset, amount, unit } = fields;
  const hours = hoursOf(amount, unit, preset);
  return (
    <>
      <Label>How long?</Label>
      <View accessibilityRole="radiogroup" accessibilityLabel="How long?" style={styles.chips}>
        {RESTRICT_PRESETS.map(([label, value]) => (
          <Choice
            key={label}
            label={label}
            selected={!amount && value === preset}
            onPress={() => fields.fill({ amount: '', preset: value })}
          />
        ))}
      </View>
      <Label>…or set your own</Label>
      <View style={styles.own}>
        <TextInput
          accessibilityLabel="Length of the time-out"
          keyboardType="decimal-pad"
          placeholder="e.g. 36"
          placeholderTextColor={theme.text3}
          value={amount}
          onChangeText={(text) => fields.fill({ amount: amountOf(text) })}
          onFocus={onFocus}
          style={[styles.amount, { color: theme.text, backgroundColor: theme.group }]}
        />
        <View accessibilityRole="radiogroup" accessibilityLabel="Unit" style={styles.units}>
          {RESTRICT_UNITS.map(([label, value]) => (
            <Choice
              key={label}
              label={label}
              selected={value === unit}
              onPress={() => fields.fill({ unit: value })}
            />
          ))}
        </View>
      </View>
      <Label>What they will see when they open the app</Label>
      <Reason fields={fields} placeholder="Write the reason…" onFocus={onFocus} />
      <ErrorLine>{actions.error}</ErrorLine>
      <Btn
        title="Restrict now"
        busy={actions.busy}
        disabled={!written(reason) || !(hours > 0)}
        onPress={() => void fields.send(reason, () => actions.restrict(hours, reason))}
      />
    </>
  );
}

export function SuspendForm({ actions, fields, username, onFocus }: FormProps) {
  return (
    <>
      <Lead>{`@${username} is logged out everywhere and can't log back in. They can still create a brand-new account.`}</Lead>
      <Reason fields={fields} placeholder="Reason (kept in the record)…" onFocus={onFocus} />
      <ErrorLine>{actions.error}</ErrorLine>
      <Btn
        title="Suspend permanently"
        busy={actions.busy}
        onPress={() => void fields.send(fields.reason, () => actions.suspend(fields.reason))}
      />
    </>
  );
}

export function Lead({ children }: { children: string }) {
  const theme = useTheme();
  return <Text style={[styles.lead, { color: theme.text2 }]}>{children}</Text>;
}

function Label({ children }: { children: string }) {
  const theme = useTheme();
  return <Text style={[styles.label, { color: theme.text }]}>{children}</Text>;
}

export function ErrorLine({ children }: { children: string }) {
  const theme = useTheme();
  if (!children) return null;
  return (
    <Text accessibilityLiveRegion="polite" style={[styles.error, { color: theme.notify }]}>
      {children}
    </Text>
  );
}

function Reason({ fields, ...input }: { fields: Fields; placeholder: string; onFocus: () => void }) {
  const theme = useTheme();
  return (
    <TextInput
      {...input}
      accessibilityLabel="Reason"
      multiline
      maxLength={LONGEST_REASON}
      placeholderTextColor={theme.text3}
      value={fields.reason}
      onChangeText={(reason) => fields.fill({ reason })}
      style={[styles.reason, { color: theme.text, backgroundColor: theme.group }]}
    />
  );
}

function Choice({ label, selected, onPress }: { label: string; selected: boolean; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Touchable
      accessibilityRole="radio"
      aria-checked={selected}
      onPress={onPress}
      style={[styles.choice, { backgroundColor: selected ? theme.primary : theme.group }]}
    >
      <Text style={[styles.choiceText, { color: selected ? '#ffffff' : theme.text }]}>{label}</Text>
    </Touchable>
  );
}

interface BtnProps {
  title: string;
  busy: boolean;
  disabled?: boolean;
  onPress: () => void;
}

export function Btn({ title, busy, disabled = false, onPress }: BtnProps) {
  const theme = useTheme();
  return (
    <Touchable
      label={title}
      disabled={busy || disabled}
      onPress={onPress}
      style={[styles.button, { backgroundColor: theme.notify }, disabled && styles.disabled]}
    >
      {busy ? <ActivityIndicator color="#ffffff" /> : <Text style={styles.buttonText}>{title}</Text>}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  lead: { fontSize: 14.5, lineHeight: 21, marginBottom: 12 },
  label: { fontSize: 14, fontWeight: '600', marginTop: 12, marginBottom: 9 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  own: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  units: { flexDirection: 'row', gap: 6 },
  amount: { flex: 1, minWidth: 0, height: 38, borderRadius: 19, paddingHorizontal: 14, fontSize: 14 },
  choice: { borderRadius: 18, paddingHorizontal: 13, paddingVertical: 9 },
  choiceText: { fontSize: 13, fontWeight: '600' },
  reason: {
    minHeight: 88,
    borderRadius: 16,
    padding: 14,
    fontSize: 14.5,
    lineHeight: 20,
    textAlignVertical: 'top',
  },
  error: { fontSize: 14, lineHeight: 20, marginTop: 12 },
  button: { height: 50, borderRadius: 25, alignItems: 'center', justifyContent: 'center', marginTop: 18 },
  disabled: { opacity: 0.45 },
  buttonText: { color: '#ffffff', fontSize: 15.5, fontWeight: '700' },
});
