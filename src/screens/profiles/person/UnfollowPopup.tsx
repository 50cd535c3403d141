import { useLayoutEffect, useState, type RefObject } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { measureInFrame } from '#/components/measure';
import { PopupModal } from '#/components/overlay/AppModal';
import { Backdrop } from '#/components/overlay/Backdrop';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

interface Props {
  open: boolean;
  /** The follow button, below which it stands. */
  anchor: RefObject<View | null>;
  onClose: () => void;
  onUnfollow: () => void;
}

export function UnfollowPopup({ open, ...props }: Props) {
  return open && <Popup {...props} />;
}

function Popup({ anchor, onClose, onUnfollow }: Omit<Props, 'open'>) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const [place, setPlace] = useState<{ left: number; top: number; minWidth: number } | null>(null);
  useLayoutEffect(() => {
    void measureInFrame(anchor.current).then((rect) =>
      setPlace(
        rect
          ? { left: rect.x, top: rect.y + rect.h + 6, minWidth: Math.max(150, rect.w) }
          : { left: 16, top: top + 210, minWidth: 160 },
      ),
    );
  }, [anchor, top]);
  return (
    <PopupModal onRequestClose={onClose}>
      <Backdrop onPress={onClose} />
      {place && (
        <View style={[styles.card, place, { backgroundColor: theme.sheet, borderColor: theme.hairline }]}>
          <Touchable onPress={onUnfollow} style={styles.row}>
            <Icon name="close" size={18} color={theme.notify} strokeWidth={2} />
            <Text style={[styles.text, { color: theme.notify }]}>Unfollow</Text>
          </Touchable>
        </View>
      )}
    </PopupModal>
  );
}

const styles = StyleSheet.create({
  card: {
    position: 'absolute',
    borderRadius: 14,
    borderWidth: StyleSheet.hairlineWidth,
    shadowColor: '#000000',
    shadowOpacity: 0.22,
    shadowRadius: 16,
    shadowOffset: { width: 0, height: 6 },
    elevation: 10,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 46, paddingHorizontal: 14 },
  text: { fontSize: 15, fontWeight: '600' },
});
