import { StyleSheet, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { CroppedImage } from '#/components/media/CroppedImage';
import { GroupAvatar } from '#/components/person/GroupAvatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { PickedAsset } from '#/lib/pictures/pickImage';

interface Props {
  size: number;
  /** The size of the camera at the picture's edge. */
  badge: number;
  avatarRef?: string | null;
  /** Shown in place of the other one. */
  picked: PickedAsset | null;
  /** Absent for those who can't change it. */
  onPress?: () => void;
}

/** A group's picture where it can be chosen. */
export function GroupPicture({ size, badge, avatarRef, picked, onPress }: Props) {
  const theme = useTheme();
  return (
    <Touchable
      label="Group photo"
      disabled={!onPress}
      onPress={onPress}
      style={{ width: size, height: size }}
    >
      {picked ? (
        <View style={{ borderRadius: size / 2, overflow: 'hidden' }}>
          <CroppedImage asset={picked} size={size} />
        </View>
      ) : (
        <GroupAvatar avatarRef={avatarRef} size={size} />
      )}
      {onPress && (
        <View
          style={[
            styles.badge,
            { width: badge, height: badge, borderRadius: badge / 2 },
            { backgroundColor: theme.primary, borderColor: theme.bg },
          ]}
        >
          <Icon name="camera" size={Math.round(badge / 2)} color="#fff" strokeWidth={2} />
        </View>
      )}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
