/*
 * Builds the text inputs of forms, with an optional hint below and an optional element at the
 * right end. The password and code fields are presets over the general one: they set their
 * defaults first and spread the caller's props after them, so the caller has the last word. Focus
 * is the one piece of state kept here; text and password visibility come from the parent.
 */
import { useState, type ReactNode, type Ref } from 'react';
import { StyleSheet, Text, TextInput, View, type TextInputProps } from 'react-native';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

export interface FieldProps extends TextInputProps {
  hint?: string;
  /**
   * Chooses the hint's colour only; without it the hint looks as with 'dim'.
   */
  hintKind?: 'ok' | 'bad' | 'dim';
  right?: ReactNode;
  ref?: Ref<TextInput>;
}

/**
 * `style` reaches the text input, not the box around it. The focus handlers are taken out of the
 * rest so that they run beside the field's own instead of replacing them.
 */
export function Field({ hint, hintKind, right, style, onFocus, onBlur, ...input }: FieldProps) {
  const theme = useTheme();
  // Changes only the border's colour. The border keeps its width and is transparent at rest, so
  // nothing shifts on focus.
  const [focused, setFocused] = useState(false);
  const hintColor = hintKind === 'ok' ? '#12a150' : hintKind === 'bad' ? theme.notify : theme.text3;
  return (
    <View style={styles.fieldBlock}>
      <View
        style={[
          styles.field,
          { backgroundColor: theme.card, borderColor: focused ? theme.text3 : 'transparent' },
        ]}
      >
        <TextInput
          accessibilityLabel={input.placeholder}
          placeholderTextColor={theme.text3}
          {...input}
          onFocus={(event) => {
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            onBlur?.(event);
          }}
          style={[styles.input, { color: theme.text }, style]}
        />
        {right && <View style={styles.right}>{right}</View>}
      </View>
      {hint ? (
        <Text accessibilityLiveRegion="polite" style={[styles.hint, { color: hintColor }]}>
          {hint}
        </Text>
      ) : null}
    </View>
  );
}

interface PasswordProps extends FieldProps {
  shown: boolean;
  onShow: (shown: boolean) => void;
}

/** A field whose text is hidden until "Show" is pressed. */
export function PasswordField({ shown, onShow, ...field }: PasswordProps) {
  // The parent owns `shown`: a press on the action merely reports the opposite value, and the text
  // stays hidden until the parent passes it back. A `right` from the caller replaces the Show/Hide
  // action.
  return (
    <Field
      secureTextEntry={!shown}
      autoCapitalize="none"
      autoCorrect={false}
      right={<FieldAction title={shown ? 'Hide' : 'Show'} onPress={() => onShow(!shown)} />}
      {...field}
    />
  );
}

/** The field of a 6-digit code: pasted, typed, or filled in by the keyboard from the message. */
export function CodeField(props: FieldProps) {
  // A `style` from the caller replaces the wide, centred digits altogether; the two are not
  // merged.
  return (
    <Field
      placeholder="6-digit code"
      keyboardType="number-pad"
      autoComplete="one-time-code"
      textContentType="oneTimeCode"
      autoFocus
      style={styles.code}
      {...props}
    />
  );
}

export function FieldAction({ title, onPress }: { title: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Touchable reach={8} onPress={onPress} style={styles.fieldAction}>
      <Text style={[styles.fieldActionText, { color: theme.text2 }]}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  fieldBlock: { marginBottom: 12 },
  field: { flexDirection: 'row', alignItems: 'center', borderRadius: 16, borderWidth: 1.2 },
  input: {
    flex: 1,
    minWidth: 0,
    fontSize: 15.5,
    paddingHorizontal: 16,
    paddingVertical: 15,
  },
  code: { fontSize: 18, letterSpacing: 8, textAlign: 'center' },
  hint: { fontSize: 12, fontWeight: '600', marginTop: 5, marginHorizontal: 6 },
  right: { marginRight: 6 },
  fieldAction: { padding: 8 },
  fieldActionText: { fontSize: 12, fontWeight: '600' },
});
