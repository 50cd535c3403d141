import { Children, Fragment, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

interface RowProps {
  icon?: IconName;
  label: string;
  sub?: string;
  value?: string;
  onPress?: () => void;
  /** In place of the chevron or the value. */
  right?: ReactNode;
}

/** One setting. Without `onPress` the row only shows. */
export function Row({ icon, label, sub, value, onPress, right }: RowProps) {
  const theme = useTheme();
  const chevron = <Icon name="chevron-right" size={16} color={theme.text3} />;
  const content = (
    <>
      <View style={styles.icon}>{icon && <Icon name={icon} size={20} color={theme.text} />}</View>
      <View style={styles.texts}>
        <Text style={[styles.label, { color: theme.text }]}>{label}</Text>
        {!!sub && <Text style={[styles.sub, { color: theme.text2 }]}>{sub}</Text>}
      </View>
      {right ??
        (value === undefined ? (
          chevron
        ) : (
          <View style={styles.value}>
            <Text numberOfLines={1} style={[styles.valueText, { color: theme.text2 }]}>
              {value}
            </Text>
            {onPress && chevron}
          </View>
        ))}
    </>
  );
  if (!onPress) return <View style={styles.row}>{content}</View>;
  return (
    <Touchable
      pressedOpacity={1}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && { backgroundColor: theme.fillPress }]}
    >
      {content}
    </Touchable>
  );
}

export function GroupHeader({ children }: { children: string }) {
  const theme = useTheme();
  return (
    <Text accessibilityRole="header" style={[styles.header, { color: theme.text3 }]}>
      {children}
    </Text>
  );
}

/** A small text under a card. */
export function GroupNote({ children }: { children: string }) {
  const theme = useTheme();
  return <Text style={[styles.note, { color: theme.text3 }]}>{children}</Text>;
}

interface CardProps {
  /** Names what the rows let the user choose, where only one of them can be chosen. */
  choice?: string;
  inset?: number;
  children: ReactNode;
}

/** A rounded card of rows with lines between them. */
export function Card({ choice, inset = 50, children }: CardProps) {
  const theme = useTheme();
  return (
    <View
      accessibilityRole={choice ? 'radiogroup' : undefined}
      accessibilityLabel={choice}
      style={[styles.card, { backgroundColor: theme.card }]}
    >
      {Children.toArray(children).map((row, index) => (
        <Fragment key={index}>
          {index > 0 && (
            <View style={[styles.line, { marginLeft: inset, backgroundColor: theme.hairline }]} />
          )}
          {row}
        </Fragment>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 50,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  icon: { width: 20 },
  texts: { flex: 1 },
  label: { fontSize: 15.5 },
  sub: { fontSize: 12.5, lineHeight: 17, marginTop: 3 },
  value: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 6, maxWidth: '55%' },
  valueText: { fontSize: 14, flexShrink: 1 },
  header: { fontSize: 12.5, fontWeight: '700', marginTop: 22, marginBottom: 8, marginHorizontal: 6 },
  note: { fontSize: 12, lineHeight: 17, marginTop: 8, marginHorizontal: 6 },
  card: { borderRadius: 18, overflow: 'hidden' },
  line: { height: StyleSheet.hairlineWidth },
});
