import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '#/components/icons/Icon';
import { Touchable } from '#/components/Touchable';
import { BrandDisc, useTone } from './controls';

export interface Tool {
  icon: IconName;
  label: string;
  active?: boolean;
  /** Without it the tool isn't offered yet. */
  onPress?: () => void;
}

export function ToolBar({ tools }: { tools: readonly Tool[] }) {
  const tone = useTone();
  return (
    <>
      {tools.map(({ icon, label, active = false, onPress }) => (
        <Touchable
          key={label}
          disabled={!onPress}
          aria-selected={active}
          reach={4}
          onPress={onPress}
          style={[
            styles.tool,
            !tone.label && [styles.capsule, { backgroundColor: tone.ground }],
            !onPress && styles.off,
          ]}
        >
          <Text style={[styles.label, { color: tone.ink }, tone.label]}>{label}</Text>
          {active ? (
            <View style={styles.disc}>
              {/* On the ground that it shares with its name, the disc is smaller: clear of both. */}
              <BrandDisc size={tone.label ? SIZE : SIZE - 8}>
                <Icon name={icon} size={22} color="#fff" />
              </BrandDisc>
            </View>
          ) : (
            <View style={[styles.disc, tone.label && { backgroundColor: tone.ground }]}>
              <Icon name={icon} size={22} color={tone.ink} />
            </View>
          )}
        </Touchable>
      ))}
    </>
  );
}

const SIZE = 42;

const styles = StyleSheet.create({
  tool: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 10 },
  capsule: { gap: 2, paddingLeft: 14, borderRadius: SIZE / 2 },
  off: { opacity: 0.4 },
  label: { fontSize: 13.5, fontWeight: '600' },
  disc: { width: SIZE, height: SIZE, borderRadius: SIZE / 2, alignItems: 'center', justifyContent: 'center' },
});
