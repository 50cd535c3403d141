import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Avatar, type AvatarProps } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { RingsState } from '#/contract/rings';
import { showToast } from '#/lib/toastBus';
import { CHOSEN_BY_PRESS } from '#/platform/keys';
import { fmtInvites, RING_BY_ID } from '#/shared/rings';
import { Pill } from './Pill';

interface Props {
  state: RingsState;
  face: Pick<AvatarProps, 'name' | 'avatarKind' | 'avatarRef'>;
  onEquip: (ring: string | null) => void;
}

const FIRST_MS = 350;
const NEXT_MS = 90;
const AT_ONCE = 2;

/** Every ring, worn by the user; they come in two at a time, for each is a small film. */
export function RingList({ state, face, onEquip }: Props) {
  const theme = useTheme();
  const { rings, equipped, active_invites: active = 0 } = state;
  const shown = useReveal(rings.length);
  return (
    <View accessibilityRole="radiogroup" accessibilityLabel="All kivos" style={styles.list}>
      {rings.slice(0, shown).map(({ id, name, need, unlocked }) => {
        const isWorn = id === equipped;
        const left = need - active;
        const invite = () =>
          showToast(`Invite ${left} more active ${left === 1 ? 'friend' : 'friends'} to unlock this kivo`);
        return (
          <Touchable
            key={id}
            accessibilityRole="radio"
            aria-checked={isWorn}
            {...CHOSEN_BY_PRESS}
            onPress={() => (unlocked ? onEquip(isWorn ? null : id) : invite())}
            style={[
              styles.row,
              { backgroundColor: theme.card, borderColor: isWorn ? theme.primary : 'transparent' },
            ]}
          >
            <View style={[styles.face, !unlocked && styles.locked]}>
              <Avatar {...face} ring={id} size={50} />
            </View>
            <View style={styles.texts}>
              <Text style={[styles.name, { color: theme.text }]}>{name}</Text>
              <Text numberOfLines={2} style={[styles.blurb, { color: theme.text2 }]}>
                {RING_BY_ID.get(id)?.blurb}
              </Text>
            </View>
            {isWorn ? (
              <Pill on icon="check" label="Wearing" />
            ) : unlocked ? (
              <Pill label="Wear" />
            ) : (
              <Pill icon="lock" label={fmtInvites(need)} />
            )}
          </Touchable>
        );
      })}
    </View>
  );
}

function useReveal(length: number): number {
  const [shown, setShown] = useState(0);
  const isDone = shown >= length;
  useEffect(() => {
    if (isDone) return undefined;
    const timer = setTimeout(() => setShown(shown + AT_ONCE), shown === 0 ? FIRST_MS : NEXT_MS);
    return () => clearTimeout(timer);
  }, [shown, isDone]);
  return shown;
}

const styles = StyleSheet.create({
  list: { gap: 12 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    borderWidth: 1.5,
    borderRadius: 18,
    padding: 14,
  },
  face: { padding: 6 },
  locked: { opacity: 0.5 },
  texts: { flex: 1 },
  name: { fontSize: 14.5, fontWeight: '700' },
  blurb: { fontSize: 12.5, lineHeight: 17, marginTop: 2 },
});
