import { LinearGradient } from 'expo-linear-gradient';
import {
  Children,
  Fragment,
  isValidElement,
  useEffect,
  useState,
  type ElementType,
  type ReactElement,
  type ReactNode,
  type Ref,
} from 'react';
import {
  ActivityIndicator,
  Animated,
  Easing,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  TextInput,
  View,
  type StyleProp,
  type TextInputProps,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { useKeyboardHeight } from '#/components/keyboard';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { Alert } from '#/lib/appAlert';
import { APP_MAX_WIDTH, BRAND_A, BRAND_B, BRAND_LINE, LOGO_FONT } from '#/lib/brand';
import { NATIVE } from '#/platform/motion';
import { BrandMark } from '#/screens/shell/Wordmark';

const RISE_STEP_MS = 60;
const RISE_MAX_STEPS = 8;
const NAV_BLEED = 8;
const PRESSED = { toValue: 0.95, stiffness: 420, damping: 22, mass: 0.6, useNativeDriver: NATIVE };
const RELEASED = { toValue: 1, stiffness: 260, damping: 8, mass: 0.6, useNativeDriver: NATIVE };

/** The frame of every signed-out page. Its parts rise one after another when they first appear. */
export function AuthScreen({ children, scroll = true }: { children: ReactNode; scroll?: boolean }) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const column = [styles.column, { paddingTop: insets.top + 8, paddingBottom: insets.bottom + 20 }];
  const parts = risen(children);
  return (
    <View style={[styles.page, { backgroundColor: theme.bg, paddingBottom: keyboard }]}>
      {scroll ? (
        <ScrollView
          contentContainerStyle={column}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
        >
          {parts}
        </ScrollView>
      ) : (
        <View style={[column, styles.fits]}>{parts}</View>
      )}
    </View>
  );
}

interface RiseProps {
  delay?: number;
  from?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export function Rise({ delay = 0, from = 18, style, children }: RiseProps) {
  const risen = useAnimatedValue(0);
  useEffect(() => {
    const rise = Animated.timing(risen, {
      toValue: 1,
      duration: 420,
      delay,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: NATIVE,
    });
    rise.start();
    return () => rise.stop();
    // What is on show stays where it is, whatever its place in the row becomes.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, []);
  const translateY = risen.interpolate({ inputRange: [0, 1], outputRange: [from, 0] });
  return (
    <Animated.View style={[style, { opacity: risen, transform: [{ translateY }] }]}>{children}</Animated.View>
  );
}

export function Brand({ tag }: { tag?: string }) {
  const theme = useTheme();
  const shown = useAnimatedValue(0);
  useEffect(() => {
    const spring = Animated.spring(shown, {
      toValue: 1,
      stiffness: 150,
      damping: 9,
      mass: 0.9,
      useNativeDriver: NATIVE,
    });
    spring.start();
    return () => spring.stop();
  }, [shown]);
  const mark = {
    opacity: shown.interpolate({ inputRange: [0, 0.3], outputRange: [0, 1], extrapolate: 'clamp' }),
    transform: [
      { scale: shown.interpolate({ inputRange: [0, 1], outputRange: [0.3, 1] }) },
      { rotate: shown.interpolate({ inputRange: [0, 1], outputRange: ['-14deg', '0deg'] }) },
    ],
  };
  return (
    <View style={brandStyles.block}>
      <Animated.View style={mark}>
        <BrandMark size={52} />
      </Animated.View>
      <Rise delay={200} from={14}>
        <Text style={[brandStyles.word, { color: theme.text }]}>Kivo</Text>
      </Rise>
      {tag ? (
        <Rise delay={380} from={10}>
          <Text style={[brandStyles.tag, { color: theme.text2 }]}>{tag}</Text>
        </Rise>
      ) : null}
    </View>
  );
}

export function AuthNav({ onBack }: { onBack?: () => void }) {
  const theme = useTheme();
  return (
    <View style={styles.nav}>
      {onBack && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Back"
          hitSlop={8}
          onPress={onBack}
          style={styles.back}
        >
          <Icon name="chevron-left" size={24} color={theme.text} strokeWidth={2} />
        </Pressable>
      )}
    </View>
  );
}

export function Progress({ step, total }: { step: number; total: number }) {
  const theme = useTheme();
  const fraction = total ? Math.min(1, Math.max(0, step / total)) : 0;
  const shown = useAnimatedValue(fraction);
  useEffect(() => {
    const move = Animated.timing(shown, {
      toValue: fraction,
      duration: 450,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
    });
    move.start();
    return () => move.stop();
  }, [fraction, shown]);
  const width = shown.interpolate({ inputRange: [0, 1], outputRange: ['0%', '100%'] });
  return (
    <View
      accessibilityRole="progressbar"
      accessibilityValue={{ min: 0, max: total, now: step }}
      style={[styles.track, { backgroundColor: theme.card }]}
    >
      <Animated.View style={[styles.trackFill, { width }]}>
        <LinearGradient colors={BRAND_LINE} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={styles.fill} />
      </Animated.View>
    </View>
  );
}

interface TextProps {
  children?: ReactNode;
  style?: StyleProp<TextStyle>;
}

export function Heading({ children, style }: TextProps) {
  const theme = useTheme();
  return (
    <Text accessibilityRole="header" style={[styles.heading, { color: theme.text }, style]}>
      {children}
    </Text>
  );
}

export function Sub({ children, style }: TextProps) {
  const theme = useTheme();
  return <Text style={[styles.sub, { color: theme.text3 }, style]}>{children}</Text>;
}

export interface FieldProps extends TextInputProps {
  hint?: string;
  hintKind?: 'ok' | 'bad' | 'dim';
  right?: ReactNode;
  ref?: Ref<TextInput>;
}

export function Field({ hint, hintKind, right, style, onFocus, onBlur, ...input }: FieldProps) {
  const theme = useTheme();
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

interface ButtonProps {
  title: string;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

export function FieldAction({ title, onPress }: ButtonProps) {
  const theme = useTheme();
  return (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress} style={styles.fieldAction}>
      <Text style={[styles.fieldActionText, { color: theme.text2 }]}>{title}</Text>
    </Pressable>
  );
}

export function PrimaryButton({
  title,
  onPress,
  loading = false,
  disabled = false,
  style,
}: ButtonProps & { loading?: boolean; disabled?: boolean }) {
  const off = loading || disabled;
  const press = usePressSpring();
  return (
    <Animated.View
      style={[styles.primary, off && styles.off, { transform: [{ scale: press.scale }] }, style]}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={title}
        accessibilityState={{ disabled: off, busy: loading }}
        disabled={off}
        onPress={onPress}
        onPressIn={press.in}
        onPressOut={press.out}
      >
        <LinearGradient
          colors={[BRAND_A, BRAND_B]}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={styles.button}
        >
          {loading ? <ActivityIndicator color="#ffffff" /> : <Text style={styles.primaryText}>{title}</Text>}
        </LinearGradient>
      </Pressable>
    </Animated.View>
  );
}

export function GhostButton({ title, onPress, style }: ButtonProps) {
  const theme = useTheme();
  const press = usePressSpring();
  return (
    <Animated.View style={[{ transform: [{ scale: press.scale }] }, style]}>
      <Pressable
        accessibilityRole="button"
        onPress={onPress}
        onPressIn={press.in}
        onPressOut={press.out}
        style={({ pressed }) => [styles.button, { backgroundColor: pressed ? theme.fillPress : theme.card }]}
      >
        <Text style={[styles.ghostText, { color: theme.text }]}>{title}</Text>
      </Pressable>
    </Animated.View>
  );
}

export function LinkButton({ title, onPress }: ButtonProps) {
  const theme = useTheme();
  return (
    <Pressable accessibilityRole="button" hitSlop={6} onPress={onPress}>
      <Text style={[styles.link, { color: theme.primary }]}>{title}</Text>
    </Pressable>
  );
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

export function Spacer() {
  return <View style={styles.spacer} />;
}

/** Shows each new error in the app's alert. Pages clear the text when an action begins, so the same one shows again. */
export function ErrorText({ children }: { children?: ReactNode }) {
  const text = typeof children === 'string' ? children : '';
  useEffect(() => {
    if (text) Alert.alert('Hold on', text);
  }, [text]);
  return null;
}

const RISING = new Set<unknown>([
  Heading,
  Sub,
  Field,
  PasswordField,
  PrimaryButton,
  GhostButton,
  Foot,
  Note,
  AuthNav,
  Progress,
  LinkButton,
]);

/** Keys are places among siblings: what stays in its place doesn't rise again when its neighbours change. */
function risen(children: ReactNode): ReactNode[] {
  let count = 0;
  return flatten(children, '').map(({ key, element }) => {
    if (!RISING.has(element.type)) return <Fragment key={key}>{element}</Fragment>;
    const delay = Math.min(count, RISE_MAX_STEPS) * RISE_STEP_MS;
    count += 1;
    return (
      <Rise key={`${key} ${nameOf(element.type)}`} delay={delay}>
        {element}
      </Rise>
    );
  });
}

function flatten(children: ReactNode, prefix: string): { key: string; element: ReactElement }[] {
  return Children.toArray(children).flatMap((child) => {
    if (!isValidElement<{ children?: ReactNode }>(child)) return [];
    const key = prefix + child.key;
    return child.type === Fragment ? flatten(child.props.children, `${key}.`) : [{ key, element: child }];
  });
}

function nameOf(type: string | ElementType): string {
  return typeof type === 'function' ? type.name : String(type);
}

function usePressSpring() {
  const scale = useAnimatedValue(1);
  return {
    scale,
    in: () => Animated.spring(scale, PRESSED).start(),
    out: () => Animated.spring(scale, RELEASED).start(),
  };
}

export const brandStyles = StyleSheet.create({
  block: { alignItems: 'center', gap: 14, marginTop: 64, marginBottom: 48 },
  word: { fontFamily: LOGO_FONT, fontSize: 42, lineHeight: 46 },
  tag: { fontSize: 13.5, lineHeight: 20, textAlign: 'center', maxWidth: 240 },
});

const styles = StyleSheet.create({
  page: { flex: 1 },
  column: {
    flexGrow: 1,
    width: '100%',
    maxWidth: APP_MAX_WIDTH,
    alignSelf: 'center',
    paddingHorizontal: 26,
  },
  /** Lets a list among the parts take what is left. */
  fits: { flexShrink: 1 },
  nav: {
    height: 44,
    marginHorizontal: -NAV_BLEED,
    marginBottom: 4,
    flexDirection: 'row',
    alignItems: 'center',
  },
  back: { padding: 8 },
  track: { height: 4, borderRadius: 2, marginBottom: 28, overflow: 'hidden' },
  trackFill: { height: 4, borderRadius: 2, overflow: 'hidden' },
  fill: { flex: 1 },
  heading: { fontSize: 28, fontWeight: '800', lineHeight: 34, letterSpacing: -0.3, marginBottom: 8 },
  sub: { fontSize: 14.5, lineHeight: 21, marginBottom: 28 },
  fieldBlock: { marginBottom: 12 },
  field: { flexDirection: 'row', alignItems: 'center', borderRadius: 16, borderWidth: 1.2 },
  input: {
    flex: 1,
    minWidth: 0,
    fontSize: 15.5,
    paddingHorizontal: 16,
    paddingVertical: 15,
  },
  hint: { fontSize: 12, fontWeight: '600', marginTop: 5, marginHorizontal: 6 },
  right: { marginRight: 6 },
  fieldAction: { padding: 8 },
  fieldActionText: { fontSize: 12, fontWeight: '600' },
  primary: { marginTop: 8 },
  off: { opacity: 0.45 },
  button: { height: 52, borderRadius: 26, alignItems: 'center', justifyContent: 'center' },
  primaryText: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
  ghostText: { fontSize: 15, fontWeight: '600' },
  link: { fontSize: 13, fontWeight: '600' },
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
  spacer: { flex: 1 },
});
