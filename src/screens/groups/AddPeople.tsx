import { StyleSheet, Text, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { AppModal } from '#/components/overlay/AppModal';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Peer } from '#/lib/chat/convo';
import { touchProps } from '#/lib/touchAnchor';
import { useWriting } from '#/lib/useWriting';
import { ModalHeader } from './ModalHeader';
import { PeoplePicker, toggled, type Picked } from './PeoplePicker';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  me: Peer;
  groupId: string;
  memberIds: string[];
  /** Answers whether they are in the group. */
  onAdd: (userIds: string[]) => Promise<boolean>;
}

export function AddPeople({ open, ...rest }: Props) {
  return (
    <AppModal visible={open} animationType="slide" statusBarTranslucent onRequestClose={rest.onClose}>
      <Page {...rest} />
    </AppModal>
  );
}

const NOBODY: Picked = {};

/** Each opening begins anew, or with those who couldn't be added, as one of them may keep out all others. */
function Page({ onClose, token, me, groupId, memberIds, onAdd }: Omit<Props, 'open'>) {
  const theme = useTheme();
  const [picked, setPicked, writing] = useWriting(true, `add people ${token} ${groupId}`, NOBODY);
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
              // Somebody who was refused alone would only be in the way of the next one.
              if (ids.length === 1) return void onAdd(ids);
              // Kept also if the answer comes before the page has slid away; the browser asks nobody to stay for them.
              writing.setAside();
              void writing.save(() => onAdd(ids));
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
