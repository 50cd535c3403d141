import { useEffect, useState } from 'react';
import {
  ActivityIndicator,
  Animated,
  Easing,
  ScrollView,
  StyleSheet,
  Text,
  TextInput,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { useComposerBottomSpace } from '#/components/page/keyboard';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { AppModal } from '#/components/overlay/AppModal';
import { outOfReach } from '#/components/page/outOfReach';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { CustomFeed, FeedGenre } from '#/contract/feeds';
import { accountInForce } from '#/lib/accountInForce';
import { useBack } from '#/lib/backLayers';
import { useStore } from '#/lib/store';
import { useWriting } from '#/lib/useWriting';
import * as kv from '#/platform/kv';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { written } from '#/shared/written';
import { FeedInfoCard } from './FeedInfoCard';
import { type FeedKind, feedInfo } from './feedInfo';
import { TopicChip } from './TopicChip';

interface Props {
  open: boolean;
  /** None for a new feed. */
  feed?: CustomFeed | null;
  /** The topics to choose from. */
  genres: FeedGenre[];
  maxGenres?: number;
  onClose: () => void;
  /** May answer whether the feed is saved. */
  onSave: (choice: { name: string; genres: string[] }) => Promise<boolean> | void;
  /** The feed is being saved. */
  busy?: boolean;
  error?: string;
  mode?: 'topics' | 'rename';
  question?: string;
  kind?: FeedKind;
}

const NAME_LENGTH = 24;
const HEADER_H = 52;
/** How far beyond their edges the header's small buttons take touches. */
const REACH = 10;
const IN_MS = 260;
const OUT_MS = 220;
const GONE_MS = 320;

/** A page over the whole window that makes a feed from a name and topics, or changes one. */
export function FeedEditor({ open, ...given }: Props) {
  const { bg } = useTheme();
  const { width } = useFrameSize();
  const { mounted, away } = useSlide(open);
  // On its way out the page still shows what it was open for.
  const [shown, setShown] = useState({ feed: given.feed, mode: given.mode, opening: 0 });
  const [wasOpen, setWasOpen] = useState(false);
  if (open !== wasOpen) setWasOpen(open);
  if (open && (!wasOpen || shown.feed !== given.feed || shown.mode !== given.mode)) {
    setShown({ feed: given.feed, mode: given.mode, opening: shown.opening + 1 });
  }
  const translateX = away.interpolate({ inputRange: [0, 1], outputRange: [0, width] });
  return (
    <AppModal visible={mounted} transparent hides statusBarTranslucent onRequestClose={given.onClose}>
      <Animated.View
        style={[
          styles.page,
          { backgroundColor: bg, transform: [{ translateX }], pointerEvents: open ? 'auto' : 'none' },
        ]}
      >
        <Form key={shown.opening} {...given} {...shown} open={open} />
      </Animated.View>
    </AppModal>
  );
}

function useSlide(open: boolean) {
  const [mounted, setMounted] = useState(open);
  const away = useAnimatedValue(1);
  if (open && !mounted) setMounted(true);
  useEffect(() => {
    const slide = (toValue: number, duration: number, easing: (value: number) => number) =>
      Animated.timing(away, { toValue, duration, easing, useNativeDriver: NATIVE });
    if (open) {
      const frame = requestAnimationFrame(() => slide(0, IN_MS, Easing.out(Easing.cubic)).start());
      return () => cancelAnimationFrame(frame);
    }
    const leave = () => setMounted(false);
    slide(1, OUT_MS, Easing.in(Easing.cubic)).start(({ finished }) => finished && leave());
    const timer = setTimeout(leave, GONE_MS);
    return () => clearTimeout(timer);
  }, [open, away]);
  return { mounted, away };
}

function Form({
  open,
  feed,
  genres,
  maxGenres = 5,
  onClose,
  onSave,
  busy = false,
  error = '',
  mode = 'topics',
  question = 'What do you want to hear?',
  kind = 'voice',
}: Props) {
  const t = useTheme();
  const bottomSpace = useComposerBottomSpace(24);
  const about = `feed ${useStore(accountInForce)} ${kind} ${mode} ${feed?.id ?? ''}`;
  const [{ name, chosen }, write, writing] = useWriting(open, about, () => ({
    name: feed?.name ?? '',
    chosen: feed?.genres ?? [],
  }));
  const renames = mode === 'rename';
  const info = useInfo(kind, open && !renames && !feed);
  const isInfoShown = info.shown && open;
  useBack(isInfoShown, info.hide);
  const trimmed = written(name);
  const allowed = trimmed !== '' && (renames || chosen.length > 0) && !busy;

  async function save() {
    const work = async () => onSave({ name: trimmed, genres: chosen });
    if (allowed) await (feed ? writing.save(work) : writing.send(trimmed, work));
  }
  function toggle(id: string) {
    write((held) => {
      if (held.chosen.includes(id)) return { ...held, chosen: held.chosen.filter((each) => each !== id) };
      return held.chosen.length < maxGenres ? { ...held, chosen: [...held.chosen, id] } : held;
    });
  }

  return (
    <>
      <View style={styles.page} {...outOfReach(isInfoShown)}>
        <Header
          title={renames ? 'Rename feed' : feed ? 'Edit feed' : 'New feed'}
          saveLabel={feed ? 'Save' : 'Create'}
          {...{ busy, allowed, onClose }}
          onSave={() => void save()}
          onInfo={renames ? undefined : info.show}
        />
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.body, { paddingBottom: bottomSpace }]}
        >
          <TextInput
            accessibilityLabel="Name of the feed"
            value={name}
            onChangeText={(text) => write((held) => ({ ...held, name: text.slice(0, NAME_LENGTH) }))}
            maxLength={NAME_LENGTH}
            placeholder="Name your feed"
            placeholderTextColor={t.text3}
            autoFocus={renames}
            returnKeyType="done"
            onSubmitEditing={renames ? () => void save() : undefined}
            style={[styles.name, { color: t.text }]}
          />
          <View style={styles.row}>
            <Text style={[styles.hint, { color: t.text2 }]}>
              {renames
                ? 'Renaming keeps everything this feed has learned.'
                : 'Keep it short, like "Match day" or "Late night"'}
            </Text>
            <Text style={[styles.count, { color: t.text3 }]}>{`${name.length}/${NAME_LENGTH}`}</Text>
          </View>
          {error !== '' && (
            <View style={[styles.error, { borderColor: t.notify }]}>
              <Text accessibilityRole="alert" style={[styles.hint, { color: t.notify }]}>
                {error}
              </Text>
            </View>
          )}
          {!renames && (
            <>
              <View style={[styles.divider, { backgroundColor: t.hairline }]} />
              <Text style={[styles.question, { color: t.text }]}>{question}</Text>
              <View style={styles.row}>
                <View style={styles.texts}>
                  <Text style={[styles.hint, { color: t.text2 }]}>{`Pick up to ${maxGenres} topics`}</Text>
                  <Text style={[styles.hint, { color: t.text3 }]}>{feedInfo(kind).line}</Text>
                </View>
                <Text style={[styles.count, { color: chosen.length > 0 ? t.primary : t.text3 }]}>
                  {`${chosen.length}/${maxGenres}`}
                </Text>
              </View>
              <View style={styles.chips}>
                {genres.map(({ id, label }) => {
                  const on = chosen.includes(id);
                  const dim = !on && chosen.length >= maxGenres;
                  return <TopicChip key={id} {...{ label, on, dim, t }} onPress={() => toggle(id)} />;
                })}
              </View>
              {feed && (
                <Text style={[styles.note, { color: t.text3 }]}>
                  Changing topics restarts what this feed has learned. Renaming alone keeps it.
                </Text>
              )}
            </>
          )}
        </ScrollView>
      </View>
      {isInfoShown && <FeedInfoCard kind={kind} t={t} onOk={info.read} />}
    </>
  );
}

interface HeaderProps {
  title: string;
  saveLabel: string;
  busy: boolean;
  allowed: boolean;
  onClose: () => void;
  onSave: () => void;
  onInfo?: () => void;
}

function Header({ title, saveLabel, busy, allowed, onClose, onSave, onInfo }: HeaderProps) {
  const { top } = useSafeAreaInsets();
  const { text, text2, primary, hairline } = useTheme();
  return (
    <View style={[styles.header, { height: top + HEADER_H, paddingTop: top, borderColor: hairline }]}>
      <View style={styles.side}>
        <Touchable label="Close" reach={REACH} onPress={onClose}>
          <Icon name="close" size={24} color={text} />
        </Touchable>
        {onInfo && (
          <Touchable label="What is a custom feed?" reach={REACH} onPress={onInfo}>
            <Icon name="info" size={22} color={text2} />
          </Touchable>
        )}
      </View>
      <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: text }]}>
        {title}
      </Text>
      <View style={[styles.side, styles.right]}>
        {busy ? (
          <ActivityIndicator color={primary} accessibilityLabel="Saving" />
        ) : (
          <Touchable disabled={!allowed} reach={REACH} onPress={onSave}>
            <Text style={[styles.save, { color: primary, opacity: allowed ? 1 : 0.35 }]}>{saveLabel}</Text>
          </Touchable>
        )}
      </View>
    </View>
  );
}

/** The explanation shows by itself until somebody has read it. */
function useInfo(kind: FeedKind, offers: boolean) {
  const [shown, setShown] = useState(false);
  const key = `kivo.customFeedInfoSeen.${kind}`;
  useEffect(() => {
    if (!offers) return;
    let open = true;
    kv.get(key).then(
      (seen) => open && !seen && setShown(true),
      () => undefined,
    );
    return () => {
      open = false;
    };
  }, [offers, key]);
  return {
    shown,
    show: () => setShown(true),
    hide: () => setShown(false),
    read() {
      setShown(false);
      kv.set(key, '1').catch(() => undefined);
    },
  };
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  side: { width: 76, flexDirection: 'row', alignItems: 'center', gap: 18 },
  right: { justifyContent: 'flex-end' },
  title: { flex: 1, fontSize: 17, fontWeight: '700', textAlign: 'center' },
  save: { fontSize: 16, fontWeight: '700' },
  body: { padding: 20 },
  name: { fontSize: 28, fontWeight: '800', paddingVertical: 6, outlineWidth: 0 },
  row: { flexDirection: 'row', justifyContent: 'space-between', gap: 16, marginTop: 4 },
  texts: { flex: 1, gap: 2 },
  hint: { flexShrink: 1, fontSize: 13, lineHeight: 18 },
  count: { fontSize: 13, lineHeight: 18, fontWeight: '600', fontVariant: ['tabular-nums'] },
  error: { marginTop: 14, padding: 12, borderWidth: 1, borderRadius: 12 },
  divider: { height: StyleSheet.hairlineWidth, marginVertical: 20 },
  question: { fontSize: 19, fontWeight: '800' },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 18 },
  note: { fontSize: 12.5, lineHeight: 18, marginTop: 20 },
});
