import { Children, useEffect, useRef, type ReactNode } from 'react';
import { StyleSheet, Text, View, type StyleProp, type TextStyle } from 'react-native';
import { useTheme } from '#/components/theme';
import { Alert } from '#/lib/appAlert';
import { focusIfLost, focusLastField } from '#/platform/focus';

interface TextProps {
  children?: ReactNode;
  style?: StyleProp<TextStyle>;
}

/** A new step begins with its heading: screen readers tell it, and the next Tab goes to the first field. */
export function Heading({ children, style }: TextProps) {
  const theme = useTheme();
  const heading = useRef<Text>(null);
  useEffect(() => focusIfLost(heading.current), []);
  return (
    <Text ref={heading} accessibilityRole="header" style={[styles.heading, { color: theme.text }, style]}>
      {children}
    </Text>
  );
}

export function Sub({ children, style }: TextProps) {
  const theme = useTheme();
  return <Text style={[styles.sub, { color: theme.text3 }, style]}>{children}</Text>;
}

export function Foot({ children }: { children?: ReactNode }) {
  const theme = useTheme();
  return (
    <View style={styles.foot}>
      {Children.map(children, (child) =>
        typeof child === 'string' ? (
          <Text style={[styles.footPlain, { color: theme.text3 }]}>{child}</Text>
        ) : (
          child
        ),
      )}
    </View>
  );
}

export function FootText({ children }: { children?: ReactNode }) {
  const theme = useTheme();
  return <Text style={[styles.footText, { color: theme.text2 }]}>{children}</Text>;
}

export function Note({ children }: { children?: ReactNode }) {
  const theme = useTheme();
  return children ? <Text style={[styles.note, { color: theme.text3 }]}>{children}</Text> : null;
}

/** Shows each new error in the app's alert. Pages clear the text when an action begins, so the same one shows again. */
export function ErrorText({ children }: { children?: ReactNode }) {
  const text = typeof children === 'string' ? children : '';
  useEffect(() => {
    if (!text) return;
    // Once the alert closes, the focus goes back to this field.
    focusLastField();
    Alert.alert('Hold on', text);
  }, [text]);
  return null;
}

const styles = StyleSheet.create({
  heading: { fontSize: 28, fontWeight: '800', lineHeight: 34, letterSpacing: -0.3, marginBottom: 8 },
  sub: { fontSize: 14.5, lineHeight: 21, marginBottom: 28 },
  foot: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    marginTop: 18,
  },
  footPlain: { fontSize: 13.5 },
  footText: { fontSize: 13 },
  note: { fontSize: 11.5, lineHeight: 17, textAlign: 'center', marginTop: 14 },
});
