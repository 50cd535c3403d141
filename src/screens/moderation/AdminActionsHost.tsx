import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconButton } from '#/components/IconButton';
import { AppModal } from '#/components/overlay/AppModal';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { TakedownKind } from '#/contract/admin';
import {
  closeAdminActions,
  getAdminToken,
  useAdminTarget,
  useIsAdmin,
  type OpenAdminTarget,
} from '#/lib/adminSession';
import { useCloseWithOthers } from '#/lib/overlayCount';
import { useFrameSize } from '#/platform/window';
import { ContentBrowser } from './actions/ContentBrowser';
import { Btn, ErrorLine, Lead, RestrictForm, SuspendForm, useFormFields } from './actions/Forms';
import { useAdminActions, type AdminActions } from './actions/useAdminActions';
import { dateTime } from './admin/labels';

type Mode = 'menu' | 'takedown' | 'restrict' | 'suspend' | 'content';

const TARGET_NOUNS = new Map<string, string>([
  ['voice', 'voice post'],
  ['moment', 'Moment'],
  ['comment_voice', 'comment'],
  ['comment_moment', 'comment'],
  ['comment_story', 'comment'],
  ['story', 'story'],
  ['note', 'note'],
]);
/** While the keyboard rises, the field that is typed in is scrolled into view at these times. */
const SCROLLS_MS = [80, 280, 520];

/** What an administrator can do about the person or content that was chosen last. */
export function AdminActionsHost() {
  const target = useAdminTarget();
  const isAdmin = useIsAdmin();
  // Signed out from elsewhere: the sheet must not lie over the welcome page, nor come back with the next log-in.
  const isLeftOver = target !== null && !isAdmin;
  useEffect(() => {
    if (isLeftOver) closeAdminActions();
  }, [isLeftOver]);
  return target && isAdmin && <Actions key={target._id} target={target} />;
}

/** The content that the target names, where it names one. */
function contentOf({ kind, id }: OpenAdminTarget): { kind: TakedownKind; id: string } | null {
  return kind !== 'user' && kind !== 'chat' && id ? { kind, id } : null;
}

function Actions({ target }: { target: OpenAdminTarget }) {
  const actions = useAdminActions(target);
  const start: Mode = target.mode ?? 'menu';
  const [mode, setMode] = useState<Mode>(start);
  const isFirst = mode === 'menu' || mode === start;
  function back() {
    if (isFirst) return closeAdminActions();
    actions.clearError();
    setMode('menu');
  }
  useCloseWithOthers(true, closeAdminActions);
  return (
    <AppModal visible transparent animationType="fade" statusBarTranslucent onRequestClose={back}>
      <Sheet target={target} actions={actions} mode={mode} onMode={setMode} isFirst={isFirst} onBack={back} />
    </AppModal>
  );
}

interface SheetProps {
  target: OpenAdminTarget;
  actions: AdminActions;
  mode: Mode;
  onMode: (mode: Mode) => void;
  isFirst: boolean;
  onBack: () => void;
}

function Sheet({ target, actions, mode, onMode, isFirst, onBack }: SheetProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const frame = useFrameSize();
  const keyboard = useKeyboardHeight();
  const content = useRef<ScrollView>(null);
  const { username = '', user_id = username } = target;
  const fields = useFormFields(`restrict ${getAdminToken() ?? ''} ${user_id}`);
  const noun = TARGET_NOUNS.get(target.kind) ?? 'item';
  const thing = contentOf(target);
  const onFocus = () => {
    for (const ms of SCROLLS_MS) setTimeout(() => content.current?.scrollToEnd({ animated: true }), ms);
  };
  const maxHeight = Math.min(0.88 * frame.height, frame.height - keyboard - insets.top - 16);
  const form = { actions, fields, username, onFocus };
  return (
    <View style={styles.layer}>
      <Touchable
        label="Close"
        pressedOpacity={1}
        around
        onPress={closeAdminActions}
        style={[StyleSheet.absoluteFill, styles.scrim]}
      />
      <View style={[styles.sheet, { maxHeight, backgroundColor: theme.sheet }]}>
        <View style={styles.header}>
          <IconButton
            icon={isFirst ? 'close' : 'chevron-left'}
            label={isFirst ? 'Close' : 'Back'}
            size={36}
            iconSize={18}
            ground={theme.group}
            onPress={onBack}
          />
          <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: theme.text }]}>
            {titleOf(mode, username, noun)}
          </Text>
          <View style={styles.balance} />
        </View>
        <ScrollView
          ref={content}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.content, { paddingBottom: keyboard || insets.bottom + 8 }]}
        >
          {mode !== 'takedown' && mode !== 'content' && <Standing actions={actions} />}
          {mode === 'menu' && <Menu {...{ actions, username, noun, onMode }} removable={thing !== null} />}
          {mode === 'takedown' && thing && (
            <>
              <Lead>{`This ${noun}${username && ` by @${username}`} will be removed from the app for everyone. They are told it broke the community rules.`}</Lead>
              <ErrorLine>{actions.error}</ErrorLine>
              <Btn
                title={`Remove ${noun}`}
                busy={actions.busy}
                onPress={() => void actions.takeDown(thing.kind, thing.id)}
              />
            </>
          )}
          {mode === 'restrict' && <RestrictForm {...form} />}
          {mode === 'suspend' && <SuspendForm {...form} />}
          {mode === 'content' && <ContentBrowser actions={actions} />}
        </ScrollView>
      </View>
    </View>
  );
}

/** Also above the forms: whoever decides should know what a colleague has decided. */
function Standing({ actions }: Pick<MenuProps, 'actions'>) {
  const theme = useTheme();
  const { banned = false, restricted = null } = actions.standing ?? {};
  if (!banned && !restricted) return null;
  return (
    <Text accessibilityLiveRegion="polite" style={[styles.standing, { color: theme.notify }]}>
      {restricted && !banned
        ? `This person is restricted until ${dateTime(restricted.until)}.`
        : 'This person is suspended.'}
    </Text>
  );
}

interface MenuProps {
  actions: AdminActions;
  username: string;
  noun: string;
  removable: boolean;
  onMode: (mode: Mode) => void;
}

function Menu({ actions, username, noun, removable, onMode }: MenuProps) {
  const { banned = false, restricted = null } = actions.standing ?? {};
  const until = restricted ? dateTime(restricted.until) : '';
  return (
    <>
      <ErrorLine>{actions.error}</ErrorLine>
      <SheetGroup style={styles.rows}>
        {removable && (
          <SheetRow
            icon="trash"
            danger
            title={`Remove this ${noun} from the app`}
            sub="It disappears for everyone"
            onPress={() => onMode('takedown')}
          />
        )}
        {username && restricted && (
          <SheetRow
            icon="clock"
            title="Lift the restriction"
            sub={`Restricted until ${until} — let them act again now`}
            onPress={() => void actions.lift()}
          />
        )}
        {username && banned && (
          <SheetRow
            icon="ban"
            title="Unsuspend this person"
            sub="Let them log in and use the app again"
            onPress={() => void actions.unsuspend()}
          />
        )}
        {username && (
          <SheetRow
            icon="clock"
            title={restricted ? 'Restrict again (change the time-out)' : 'Restrict this person (time-out)'}
            sub="They can look but not post, comment, like, follow or message"
            onPress={() => onMode('restrict')}
          />
        )}
        {username && !banned && (
          <SheetRow
            icon="ban"
            danger
            title="Suspend this person permanently"
            sub="Logged out for good — they can still make a new account"
            onPress={() => onMode('suspend')}
          />
        )}
        {username && (
          <SheetRow
            icon="user"
            title="See their posts, Moments & comments"
            sub="Look through everything and remove single items"
            onPress={() => onMode('content')}
          />
        )}
      </SheetGroup>
    </>
  );
}

function titleOf(mode: Mode, username: string, noun: string): string {
  if (mode === 'restrict') return `Restrict @${username}`;
  if (mode === 'suspend') return `Suspend @${username}`;
  if (mode === 'takedown') return `Remove this ${noun}`;
  if (mode === 'content') return `@${username}'s content`;
  return username ? `@${username}` : 'Admin';
}

const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end' },
  scrim: { backgroundColor: 'rgba(0,0,0,0.55)' },
  sheet: { borderTopLeftRadius: 26, borderTopRightRadius: 26, overflow: 'hidden' },
  header: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 14 },
  title: { flex: 1, fontSize: 17, fontWeight: '700', textAlign: 'center' },
  balance: { width: 36 },
  content: { paddingHorizontal: 16 },
  standing: { fontSize: 14, fontWeight: '600', marginBottom: 10 },
  rows: { marginTop: 4 },
});
