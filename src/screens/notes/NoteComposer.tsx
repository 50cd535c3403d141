import { type RefObject, useRef, useState } from 'react';
import {
  ActivityIndicator,
  Animated,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  type TextInput,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DEFAULT_NOTE_SCENE, noteScene } from '#/art/notes/catalogue';
import { IconButton } from '#/components/IconButton';
import type { ScreenRect } from '#/components/measure';
import { useGrowFromRect } from '#/components/motion/useGrowFromRect';
import { NoteCard } from '#/components/note/NoteCard';
import { PopupModal } from '#/components/overlay/AppModal';
import { hideKeyboardNow, useKeyboardHeight } from '#/components/page/keyboard';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useOpening } from '#/components/page/useOpening';
import type { UserNote } from '#/contract/notes';
import { useMyFace } from '#/lib/myFace';
import { touchProps } from '#/lib/touchAnchor';
import { useFrameSize } from '#/platform/window';
import { ComposerBar } from './ComposerBar';
import { NoteField, PLACEHOLDER, VoiceControl } from './noteInput';
import { TEXT_LIMIT, useNoteDraft, VOICE_LIMIT } from './useNoteDraft';

export interface NoteComposerProps {
  open: boolean;
  onClose: () => void;
  token: string;
  /** The note there is. */
  current: UserNote | null;
  /** After a save and after a removal. */
  onSaved: () => void;
  name: string;
  origin: ScreenRect | null;
  closeOrigin: ScreenRect | null;
  measureClose: (answer: (rect: ScreenRect | null) => void) => void;
  /** The composer has shrunk back into the user's face. */
  onSwallowed: () => void;
}

/** Writes or records the own note, on a scene that one picks. */
export function NoteComposer(props: NoteComposerProps) {
  const { open, onClose, onSwallowed, origin, closeOrigin, measureClose } = props;
  const cardWidth = Math.min(300, useFrameSize().width - 48);
  const field = useRef<TextInput>(null);
  const opening = useOpening(open);
  const { mounted, ...growing } = useGrowFromRect({
    open,
    origin,
    closeOrigin,
    measureClose,
    restW: cardWidth,
    onGrown: () => field.current?.focus(),
    onClosed() {
      hideKeyboardNow();
      onSwallowed();
    },
  });
  if (!mounted) return null;
  return (
    <PopupModal onRequestClose={onClose}>
      <Composer key={opening} {...props} {...growing} cardWidth={cardWidth} field={field} />
    </PopupModal>
  );
}

type Growing = Omit<ReturnType<typeof useGrowFromRect>, 'mounted'>;

interface ComposerProps extends NoteComposerProps, Growing {
  cardWidth: number;
  field: RefObject<TextInput | null>;
}

function Composer({ boxRef, onLayout, cardStyle, backdrop, cardWidth, field, ...props }: ComposerProps) {
  const { onClose, name } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const face = useMyFace();
  const note = useNoteDraft(props);
  const [playKey, setPlayKey] = useState(0);
  const { draft, change, engine, recorded, busy, ready, message } = note;
  const scene = noteScene(draft.bg) ?? noteScene(DEFAULT_NOTE_SCENE)!;
  const { accent } = scene;

  return (
    <View style={styles.page} {...touchProps}>
      <Animated.View style={[styles.ground, { backgroundColor: theme.bg, opacity: backdrop }]} />
      <Animated.View
        style={[styles.header, { paddingTop: insets.top + 6, height: insets.top + 58, opacity: backdrop }]}
      >
        <IconButton icon="close" label="Close" givesWay onPress={onClose} />
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          {draft.about ? 'Your note' : 'New note'}
        </Text>
        <Touchable disabled={!ready || busy} onPress={note.save} style={styles.save}>
          {busy ? (
            <ActivityIndicator color={theme.primary} accessibilityLabel="Saving" />
          ) : (
            <Text style={[styles.saveText, { color: theme.primary, opacity: ready ? 1 : 0.35 }]}>
              {draft.about ? 'Update' : 'Share'}
            </Text>
          )}
        </Touchable>
      </Animated.View>
      <Animated.View ref={boxRef} collapsable={false} onLayout={onLayout} style={[styles.area, cardStyle]}>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.scroll}
        >
          <View style={styles.middle}>
            {/* Behind the card, not around it: in a browser, a tap into the field would hide the keyboard, too. */}
            <Pressable
              accessible={false}
              tabIndex={-1}
              onPress={hideKeyboardNow}
              style={StyleSheet.absoluteFill}
            />
            <NoteCard
              sceneId={draft.bg}
              width={cardWidth}
              playKey={playKey}
              text={draft.mode === 'text' ? draft.text || PLACEHOLDER : undefined}
            >
              {draft.mode === 'text' ? (
                <NoteField
                  field={field}
                  value={draft.text}
                  onChange={note.write}
                  font={draft.font}
                  on={scene}
                />
              ) : (
                <VoiceControl engine={engine} on={scene} />
              )}
            </NoteCard>
            <View style={[styles.dot, styles.large, { backgroundColor: accent }]} />
            <View style={[styles.dot, styles.small, { backgroundColor: accent }]} />
            <Avatar name={name || 'You'} size={86} style={styles.face} {...face} />
            <View style={styles.count}>
              {draft.mode === 'text' ? (
                <Text style={[styles.hint, { color: theme.text3 }]}>
                  {draft.text.length}/{TEXT_LIMIT}
                </Text>
              ) : recorded.phase === 'take' ? (
                <Touchable reach={10} onPress={note.recordAgain}>
                  <Text style={[styles.again, { color: theme.text2 }]}>Record again</Text>
                </Touchable>
              ) : (
                <Text style={[styles.hint, { color: theme.text3 }]}>Up to {VOICE_LIMIT} seconds</Text>
              )}
            </View>
            {message !== '' && (
              <Text accessibilityLiveRegion="polite" style={[styles.error, { color: theme.notify }]}>
                {message}
              </Text>
            )}
            {draft.about && (
              <Touchable disabled={busy} reach={8} onPress={note.remove} style={styles.remove}>
                <Text style={[styles.removeText, { color: theme.notify }]}>Delete note</Text>
              </Touchable>
            )}
          </View>
        </ScrollView>
      </Animated.View>
      <ComposerBar
        draft={draft}
        onChange={change}
        onPick={(bg) => {
          change({ bg });
          setPlayKey((now) => now + 1);
        }}
        backdrop={backdrop}
        space={keyboard > 0 ? keyboard + insets.bottom + 10 : insets.bottom + 14}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  ground: StyleSheet.absoluteFill,
  header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8 },
  title: { flex: 1, fontSize: 16.5, fontWeight: '700', textAlign: 'center' },
  save: { minWidth: 44, height: 44, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 4 },
  saveText: { fontSize: 16, fontWeight: '700' },
  area: { flex: 1 },
  scroll: { flexGrow: 1 },
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 24 },
  dot: { borderRadius: 6 },
  large: { width: 12, height: 12, marginTop: 8, marginLeft: -52 },
  small: { width: 7, height: 7, marginTop: 5, marginLeft: -26 },
  face: { marginTop: 18, marginBottom: 12 },
  count: { height: 22, justifyContent: 'center' },
  hint: { fontSize: 12.5, fontVariant: ['tabular-nums'] },
  again: { fontSize: 13.5, fontWeight: '600' },
  error: { marginTop: 4, fontSize: 12.5, fontWeight: '600', textAlign: 'center' },
  remove: { marginTop: 10 },
  removeText: { fontSize: 13.5, fontWeight: '600' },
});
