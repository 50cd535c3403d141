import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { useLast } from '#/components/useLast';
import type { GroupMember } from '#/contract/chat';
import { isMuted } from './MemberRow';

interface Props {
  /** null while it is closed. */
  member: GroupMember | null;
  /** The reader has created the group. */
  isCreator: boolean;
  onClose: () => void;
  /** 0 lets them write again. */
  onMute: (member: GroupMember, seconds: number) => void;
  onAdmin: (member: GroupMember, on: boolean) => void;
  onRemove: (member: GroupMember) => void;
}

const PERIODS = [
  ['1 hour', 3_600],
  ['8 hours', 28_800],
  ['12 hours', 43_200],
  ['1 day', 86_400],
  ['3 days', 259_200],
  ['1 week', 604_800],
] as const;

/** What an admin can do about a member. */
export function MemberMenu({ member, isCreator, onClose, onMute, onAdmin, onRemove }: Props) {
  const theme = useTheme();
  // While it closes it shows whom it was opened for.
  const shown = useLast(member);
  const [muting, setMuting] = useState(false);
  if (!member && muting) setMuting(false);
  if (!shown) return null;

  const name = shown.name || shown.username;
  const act = (run: () => void) => () => {
    onClose();
    run();
  };
  return (
    <>
      <Sheet open={member !== null && !muting} onClose={onClose} title={name}>
        <SheetGroup>
          {isMuted(shown) ? (
            <SheetRow icon="bell" title="Let them write again" onPress={act(() => onMute(shown, 0))} />
          ) : (
            <SheetRow icon="bell-off" title="Mute…" onPress={() => setMuting(true)} />
          )}
          {(!shown.is_admin || isCreator) && (
            <SheetRow
              icon="users-plus"
              title={shown.is_admin ? 'Remove as admin' : 'Make admin'}
              onPress={act(() => onAdmin(shown, !shown.is_admin))}
            />
          )}
          <SheetRow icon="close" title="Remove from group" danger onPress={act(() => onRemove(shown))} />
        </SheetGroup>
      </Sheet>
      <Sheet open={member !== null && muting} onClose={onClose} title={`Mute ${name} for…`}>
        <SheetGroup>
          {PERIODS.map(([label, seconds]) => (
            <SheetRow key={label} title={label} onPress={act(() => onMute(shown, seconds))} />
          ))}
        </SheetGroup>
        <Text style={[styles.hint, { color: theme.text3 }]}>
          {"They can still read the group, but can't write until the time is up."}
        </Text>
      </Sheet>
    </>
  );
}

const styles = StyleSheet.create({
  hint: { fontSize: 12.5, lineHeight: 17, paddingHorizontal: 16, paddingBottom: 8 },
});
