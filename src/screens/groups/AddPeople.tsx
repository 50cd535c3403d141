import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { AppModal } from '#/components/overlay/AppModal';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Peer } from '#/lib/chat/convo';
import { touchProps } from '#/lib/touchAnchor';
import { ModalHeader } from './ModalHeader';
import { PeoplePicker, toggled, type Picked } from './PeoplePicker';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  me: Peer;
  memberIds: string[];
  onAdd: (userIds: string[]) => void;
}

export function AddPeople({ open, ...rest }: Props) {
  return (
    <AppModal visible={open} animationType="slide" statusBarTranslucent onRequestClose={rest.onClose}>
      <Page {...rest} />
    </AppModal>
  );
}

/** Begins anew with each opening. */
function Page({ onClose, token, me, memberIds, onAdd }: Omit<Props, 'open'>) {
  const theme = useTheme();
  const [picked, setPicked] = useState<Picked>({});
  const ids = Object.keys(picked);
  const none = ids.length === 0;
  return (
    <View {...touchProps} style={[styles.page, { backgroundColor: theme.bg }]}>
      <ModalHeader
        title="Add people"
        left={<IconButton icon="close" label="Close" givesWay strokeWidth={2} onPress={onClose} />}
        right={
          <Touchable
            disabled={none}
            aria-disabled={none}
            onPress={() => {
              onClose();
              onAdd(ids);
            }}
            style={[styles.add, none && styles.off]}
          >
            <Text style={[styles.addText, { color: theme.primary }]}>
              {none ? 'Add' : `Add (${ids.length})`}
            </Text>
          </Touchable>
        }
      />
      <PeoplePicker
        token={token}
        me={me}
        excludeIds={memberIds}
        selected={picked}
        onToggle={(person) => setPicked((held) => toggled(held, person))}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  add: { height: 44, justifyContent: 'center', paddingHorizontal: 10 },
  addText: { fontSize: 16, fontWeight: '700' },
  off: { opacity: 0.35 },
});
