import { StyleSheet } from 'react-native';
import { Icon, type IconName } from './icons/Icon';
import { useTheme } from './theme';
import { Touchable, type TouchableProps } from './Touchable';

interface Props extends Omit<TouchableProps, 'children' | 'label'> {
  label: string;
  icon: IconName;
  /** Of the round area, which takes the touches. */
  size?: number;
  iconSize?: number;
  color?: string;
  fill?: string;
  strokeWidth?: number;
  /** Without one only the icon shows. */
  ground?: string;
}

/** A small one is given a `reach`, as far as its neighbours leave room: 44 across is comfortable. */
export function IconButton({
  icon,
  size = 44,
  iconSize = 24,
  color,
  fill,
  strokeWidth,
  ground,
  style,
  ...props
}: Props) {
  const { text } = useTheme();
  const disc = { width: size, height: size, borderRadius: size / 2, backgroundColor: ground };
  return (
    <Touchable
      style={(state) => [styles.centred, disc, typeof style === 'function' ? style(state) : style]}
      {...props}
    >
      <Icon name={icon} size={iconSize} color={color ?? text} fill={fill} strokeWidth={strokeWidth} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
});
