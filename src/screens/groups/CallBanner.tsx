import { StyleSheet, Text } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { GroupCallStatus } from '#/contract/calls';

interface Props {
  call: GroupCallStatus | null;
  onJoin: (video: boolean) => void;
}

/** Leads into a call that others are in. */
export function CallBanner({ call, onJoin }: Props) {
  const { primary } = useTheme();
  if (!call?.active || call.in_call) return null;
  const { video, count } = call;
  return (
    <Touchable onPress={() => onJoin(video)} style={[styles.banner, { backgroundColor: primary }]}>
      <Icon name={video ? 'video' : 'phone'} size={18} color="#fff" strokeWidth={2} />
      <Text numberOfLines={1} style={[styles.text, styles.grow]}>
        {`${count} in a group ${video ? 'video' : 'voice'} call`}
      </Text>
      <Text style={styles.text}>Join</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginHorizontal: 12,
    marginVertical: 4,
    paddingHorizontal: 14,
    height: 40,
    borderRadius: 20,
  },
  text: { color: '#fff', fontSize: 14, fontWeight: '700' },
  grow: { flex: 1 },
});
