/*
 * Draws the content of a sheet as rounded groups of pressable rows. A group separates whatever
 * children it gets with lines and doesn't ask whether they are `SheetRow`s; a row holds no state
 * and hands its press to the caller.
 */
import { Children, Fragment, type ReactNode } from 'react';
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { Icon, type IconName } from '../icons/Icon';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

/** One rounded box of rows with lines between them. */
export function SheetGroup({ children, style }: { children?: ReactNode; style?: StyleProp<ViewStyle> }) {
  const theme = useTheme();
  // `toArray` drops null, undefined and booleans, and the filter drops the empty string that `text
  // && <SheetRow />` leaves behind. Each would otherwise get a line of its own: three children of
  // which one is false make two rows and one line. A fragment counts as one row.
  const rows = Children.toArray(children).filter((child) => child !== '');
  return (
    <View style={[styles.group, { backgroundColor: theme.group }, style]}>
      {rows.map((row, index) => (
        <Fragment key={index}>
          {index > 0 && <View style={[styles.line, { backgroundColor: theme.hairline }]} />}
          {row}
        </Fragment>
      ))}
    </View>
  );
}

export interface SheetRowProps {
  icon?: IconName;
  title: string;
  /**
   * An empty one is left out by `!!`, since React Native allows no bare string outside a `Text`.
   */
  sub?: string;
  /** Closes the sheet, too. */
  onPress?: () => void;
  danger?: boolean;
  /** The icon is filled with its colour. */
  filled?: boolean;
  /** After the texts: a chevron, a check mark. */
  right?: ReactNode;
  children?: ReactNode;
}

export function SheetRow({ icon, title, sub, onPress, danger, filled, right, children }: SheetRowProps) {
  const theme = useTheme();
  // For the title, the icon and its fill; `sub` stays grey in a dangerous row, too.
  const color = danger ? theme.notify : theme.text;
  return (
    <Touchable
      givesWay
      pressedOpacity={1}
      onPress={onPress}
      android_ripple={{ color: theme.fillPress }}
      style={({ pressed }) => [styles.row, pressed && { backgroundColor: theme.fillPress }]}
    >
      {icon && (
        <View style={styles.icon}>
          <Icon name={icon} size={20} strokeWidth={1.8} color={color} fill={filled ? color : 'none'} />
        </View>
      )}
      <View style={styles.texts}>
        <Text style={[styles.title, { color }]}>{title}</Text>
        {!!sub && <Text style={[styles.sub, { color: theme.text3 }]}>{sub}</Text>}
      </View>
      {right}
      {children}
    </Touchable>
  );
}

/**
 * The group hides its overflow so that a pressed row's background follows the round corners.
 */
const styles = StyleSheet.create({
  group: { borderRadius: 16, overflow: 'hidden', marginBottom: 10 },
  line: { height: StyleSheet.hairlineWidth, marginLeft: 50 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 50,
    paddingHorizontal: 16,
    paddingVertical: 11,
  },
  icon: { width: 22, alignItems: 'center' },
  texts: { flex: 1 },
  title: { fontSize: 15.5 },
  sub: { fontSize: 12.5, marginTop: 2 },
});
