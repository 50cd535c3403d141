import { Pressable } from 'react-native';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme';

interface Props {
  onPress: (() => void) | undefined;
  size?: number;
  iconSize?: number;
  hitSlop?: number;
}

/** Stands at the left end of a page's header. */
export function BackButton({ onPress, size = 44, iconSize = 24, hitSlop }: Props) {
  const { text } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Back"
      hitSlop={hitSlop}
      onPress={onPress}
      style={{ width: size, height: size, alignItems: 'center', justifyContent: 'center' }}
    >
      <Icon name="chevron-left" size={iconSize} color={text} strokeWidth={2} />
    </Pressable>
  );
}
