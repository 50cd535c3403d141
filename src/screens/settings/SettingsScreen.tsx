import { useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { IconName } from '#/components/icons/Icon';
import { Confirm } from '#/components/overlay/Confirm';
import { Panel } from '#/components/page/Panel';
import { SearchField } from '#/components/page/SearchField';
import { useTheme, useThemeMode, type ThemeMode } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { WEB_HOST } from '#/config';
import { hasUnsent } from '#/lib/chat/conversation/open';
import { memo } from '#/lib/memo';
import type { Person } from '#/lib/person';
import { hasUnposted } from '#/lib/comments/unposted';
import { hasBegun } from '#/lib/posting/begun';
import { hasUnfinishedPosts } from '#/lib/posting/publication';
import { showToast } from '#/lib/toastBus';
import { openLink } from '#/platform/links';
import type { Session } from '#/sessionStore';
import type { SettingsPage } from '../shell/types';
import { DeleteAccountScreen } from './DeleteAccountScreen';
import { Card, GroupHeader, Row } from './kit/Row';
import { Segments } from './kit/Segments';
import { Toggle } from './kit/Toggle';
import { BlockedAccounts } from './lists/BlockedAccounts';
import { HideStoryFrom } from './lists/HideStoryFrom';
import { PlaylistsPanel } from './lists/PlaylistsPanel';
import { SavedMoments } from './lists/SavedMoments';
import { SavedPosts } from './lists/SavedPosts';
import { MessageSettingsScreens } from './MessageSettingsScreens';
import {
  searchSettings,
  SENSITIVITY_LEVELS,
  sensitivityLevel,
  type SettingsGroup,
  type SettingsRow,
} from './settingsSearch';
import { useSettings } from './useSettings';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  onOpen: (page: SettingsPage) => void;
  onOpenUser: (person: Person) => void;
  onLogout?: () => void;
}

type HostedPage =
  'blocked' | 'hideStory' | 'savedPosts' | 'savedMoments' | 'playlists' | 'messages' | 'delete';
type Drawn = SettingsRow & { row: ReactNode };

const THEME_MODES: readonly ThemeMode[] = ['system', 'light', 'dark'];

/** Everything that people can decide about their account. The pages behind some rows lie over it. */
export const SettingsScreen = memo(function SettingsScreen(props: Props) {
  const { open, onClose, session, onOpen, onLogout } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { mode, setMode } = useThemeMode();
  const settings = useSettings(open, session.token);
  const [query, setQuery] = useState('');
  const [page, setPage] = useState<HostedPage | null>(null);
  const [question, setQuestion] = useState<'toPublic' | 'toPrivate' | 'logOut' | null>(null);
  const [isSending, setSending] = useState(false);
  const [isMaking, setMaking] = useState(false);
  if (!open && query) setQuery('');

  const { user, token } = session;
  const opens = (icon: IconName, label: string, onPress: () => void, value?: string): Drawn => ({
    key: label,
    label,
    row: <Row icon={icon} label={label} value={value} onPress={onPress} />,
  });
  const leads = (icon: IconName, label: string, target: SettingsPage, value?: string) =>
    opens(icon, label, () => onOpen(target), value);
  const hosts = (icon: IconName, label: string, target: HostedPage) =>
    opens(icon, label, () => setPage(target));
  const links = (label: string, path: string) => opens('doc', label, () => void openPage(path));
  const twoFactor = user.totp_enabled || user.email_2fa_enabled || user.sms_2fa_enabled;
  const level = sensitivityLevel(settings.sensitivity);

  const groups: SettingsGroup<Drawn>[] = [
    {
      title: 'Account',
      rows: [
        leads('user', 'Edit profile', 'editProfile'),
        leads('mail', 'Email', 'changeEmail', user.email || 'Add email'),
      ],
    },
    {
      title: 'Security',
      rows: [
        {
          key: 'twoFactor',
          label: 'Two-factor authentication',
          row: (
            <Row
              icon="shield"
              label="Two-factor authentication"
              onPress={() => onOpen('security')}
              right={
                <Text style={[styles.state, { color: twoFactor ? theme.friend : theme.text2 }]}>
                  {twoFactor ? 'On' : 'Off'}
                </Text>
              }
            />
          ),
        },
        leads('key', 'Password', 'password'),
        leads('monitor', "Where you're logged in", 'sessions'),
        hosts('trash', 'Delete account', 'delete'),
        hosts('ban', 'Blocked accounts', 'blocked'),
      ],
    },
    {
      title: 'Appearance',
      rows: [
        {
          key: 'theme',
          label: 'Theme light dark phone setting',
          row: (
            <Segments
              title="Theme"
              labels={['Phone setting', 'Light', 'Dark']}
              selected={THEME_MODES.indexOf(mode)}
              onPress={(index) => {
                const chosen = THEME_MODES[index] ?? 'system';
                if (chosen !== mode) setMode(chosen);
              }}
            />
          ),
        },
      ],
    },
    {
      title: 'Your activity',
      rows: [
        leads('monitor', 'Time management', 'timeManagement'),
        hosts('bookmark', 'Saved posts', 'savedPosts'),
        hosts('image', 'Saved Moments', 'savedMoments'),
        hosts('box', 'Playlists', 'playlists'),
      ],
    },
    {
      title: 'Privacy',
      rows: [
        {
          key: 'private',
          label: 'Private account',
          row: (
            <Row
              icon="lock"
              label="Private account"
              right={
                <Toggle
                  label="Private account"
                  value={settings.isPrivate}
                  onChange={() => setQuestion(settings.isPrivate ? 'toPublic' : 'toPrivate')}
                />
              }
            />
          ),
        },
        hosts('comment', 'Messages and activity', 'messages'),
        {
          key: 'suggested',
          label: 'Suggested accounts',
          row: (
            <Row
              icon="user"
              label="Suggested accounts"
              sub="Lets Kivo show your account to other people as a suggestion to follow. Turning it off hides you from their suggestions; you will still see suggested accounts yourself."
              right={
                <Toggle
                  label="Suggested accounts"
                  value={settings.suggestible}
                  onChange={settings.changeSuggestible}
                />
              }
            />
          ),
        },
        hosts('eye-off', 'Hide story from', 'hideStory'),
        {
          key: 'sensitive',
          label: 'Sensitive content',
          row: (
            <Segments
              title="Sensitive content"
              labels={SENSITIVITY_LEVELS.map(({ label }) => label)}
              selected={level}
              onPress={(index) => settings.changeSensitivity(SENSITIVITY_LEVELS[index]?.value ?? 70)}
              note={`${SENSITIVITY_LEVELS[level]?.description} Applies to voice posts and stories — you can always tap one to view it anyway.`}
            />
          ),
        },
      ],
    },
    {
      title: 'Safety',
      rows: [
        leads('shield', 'Community & safety rules', 'guidelines'),
        leads('shield', 'Child safety standards', 'childsafety'),
        ...(user.is_admin
          ? [{ ...leads('shield', 'Admin — reports, support, people', 'admin'), label: 'Admin' }]
          : []),
      ],
    },
    {
      title: 'Support',
      rows: [
        leads('flag', 'Report a problem', 'support'),
        links('Terms of service', '/terms'),
        links('Privacy policy', '/privacy'),
      ],
    },
  ];

  const shown = searchSettings(groups, query);
  const closePage = () => setPage(null);
  const hosted = (name: HostedPage) => ({ open: page === name, token, onBack: closePage });
  const lists = { me: user.username, onOpenUser: props.onOpenUser };
  return (
    <>
      <Panel open={open} title="Settings" onBack={onClose} keepMounted>
        <SearchField
          placeholder="Search settings"
          value={query}
          onChange={setQuery}
          onClear={() => setQuery('')}
          height={44}
          style={styles.search}
        />
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.list, { paddingBottom: 32 + insets.bottom }]}
        >
          {shown.groups.map(({ title, rows }) => (
            <View key={title}>
              <GroupHeader>{title}</GroupHeader>
              <Card>{rows.map(({ row }) => row)}</Card>
            </View>
          ))}
          {shown.logOut && (
            <Touchable
              onPress={() => {
                setSending(hasUnfinishedPosts(user.user_id) || hasUnsent(token, true));
                void hasUnposted(token).then((isThere) => isThere && setSending(true));
                hasBegun(user.user_id).then(setMaking, () => undefined);
                setQuestion('logOut');
              }}
              style={[styles.logOut, { backgroundColor: theme.card }]}
            >
              <Text style={[styles.logOutText, { color: theme.notify }]}>Log out</Text>
            </Touchable>
          )}
        </ScrollView>
      </Panel>
      <BlockedAccounts {...hosted('blocked')} />
      <HideStoryFrom {...hosted('hideStory')} />
      <SavedPosts {...hosted('savedPosts')} {...lists} />
      <SavedMoments {...hosted('savedMoments')} {...lists} />
      <PlaylistsPanel {...hosted('playlists')} {...lists} />
      <MessageSettingsScreens {...hosted('messages')} />
      <DeleteAccountScreen
        {...hosted('delete')}
        onDeleted={() => {
          closePage();
          onLogout?.();
        }}
      />
      <Confirm
        open={question === 'toPublic' || question === 'toPrivate'}
        title={question === 'toPublic' ? 'Switch to public?' : 'Switch to private?'}
        message={question === 'toPublic' ? TO_PUBLIC : TO_PRIVATE}
        confirmLabel="Yes, switch"
        onConfirm={() => {
          setQuestion(null);
          // As it was asked: the setting may have come from the server only since.
          settings.changePrivacy(question === 'toPrivate');
        }}
        onCancel={() => setQuestion(null)}
      />
      <Confirm
        open={question === 'logOut'}
        title="Log out?"
        message={[LOG_OUT, isSending && UNSENT, isMaking && UNSHARED].filter(Boolean).join(' ')}
        confirmLabel="Log out"
        onConfirm={() => {
          setQuestion(null);
          onLogout?.();
        }}
        onCancel={() => setQuestion(null)}
      />
    </>
  );
});

async function openPage(path: string): Promise<void> {
  await openLink(WEB_HOST + path).catch(() => showToast("Couldn't open that page"));
}

const LOG_OUT = "You'll need your password (or a code, if you have two-factor on) to log back in.";
const UNSENT = 'What is still being sent would be lost.';
const UNSHARED = "What you haven't shared yet would be lost.";
const TO_PRIVATE =
  "Only people you approve as followers will see your posts. New followers will have to send a request you can accept or decline, and people who don't follow you won't be able to message you.";
const TO_PUBLIC =
  'Anyone will be able to see your posts and follow you without asking. People will also be able to message you directly — new conversations will land in your message requests.';

const styles = StyleSheet.create({
  search: { marginHorizontal: 16, marginBottom: 8 },
  list: { paddingHorizontal: 16 },
  state: { fontSize: 14, fontWeight: '600' },
  logOut: { alignItems: 'center', borderRadius: 18, paddingVertical: 15, marginTop: 26 },
  logOutText: { fontSize: 15.5, fontWeight: '700' },
});
