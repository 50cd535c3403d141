import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { BRAND_LINE } from '#/lib/brand';
import { memo } from '#/lib/memo';
import { mediaUrl } from '#/media';
import { FastImage } from '../media/FastImage';
import { Icon } from '../icons/Icon';

interface Props {
  avatarRef?: string | null;
  size?: number;
  style?: StyleProp<ViewStyle>;
}

export const GroupAvatar = memo(function GroupAvatar({ avatarRef, size = 48, style }: Props) {
  return (
    <View style={[styles.circle, { width: size, height: size, borderRadius: size / 2 }, style]}>
      {avatarRef ? (
        <FastImage source={{ uri: mediaUrl(avatarRef) }} style={styles.fill} />
      ) : (
        <LinearGradient
          colors={BRAND_LINE}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={[styles.fill, styles.center]}
        >
          <Icon name="users" size={Math.round(size * 0.48)} color="#fff" strokeWidth={1.9} />
        </LinearGradient>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  circle: { overflow: 'hidden' },
  fill: { width: '100%', height: '100%' },
  center: { alignItems: 'center', justifyContent: 'center' },
});
