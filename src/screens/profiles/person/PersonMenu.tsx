import { useState, type Dispatch, type SetStateAction } from 'react';
import { Confirm } from '#/components/overlay/Confirm';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import type { Profile } from '#/contract/people';
import { tokenInForce } from '#/lib/accountInForce';
import { useIsAdmin } from '#/lib/adminSession';
import { chatPhotoKey } from '#/lib/chat/chatPhotos';
import { isOpenOnPost } from '#/lib/posts/openOnPost';
import { blockPerson, unblockPerson } from '#/lib/profiles/block';
import { createChatWith, type DressChange } from '#/lib/profiles/chatWith';
import type { PersonPage } from '#/lib/profiles/personPage';
import { profileShareText } from '#/lib/profileLink';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { share } from '#/platform/share';
import { social } from '#/social';
import { ChatCustomizeSheet } from '../../chatlook/ChatCustomizeSheet';
import { AdminSheetRow } from '../../moderation/AdminSheetRow';
import { isReporting, openReport } from '../../moderation/report/openReport';
import { LinkPopup } from './LinkPopup';
import { NicknameDialog } from './NicknameDialog';

/** What the menu is at: one thing at a time. */
export type MenuLayer = 'menu' | 'nickname' | 'look' | 'link' | 'block' | 'removeFollower';

interface Props {
  layer: MenuLayer | null;
  onLayer: Dispatch<SetStateAction<MenuLayer | null>>;
  profile: Profile;
  page: PersonPage;
  token: string;
  onToast: (text: string) => void;
  /** Names, chats or follows that other screens show have changed. */
  onChanged: () => void;
  /** The person has been blocked, and their profile is to close. */
  onBlocked: () => void;
}

/** What one can do about a person beyond following them. */
export function PersonMenu(props: Props) {
  const { layer, onLayer, profile, page, token, onToast, onChanged } = props;
  const { username, name, nickname, is_blocked: isBlocked } = profile;
  const [chat] = useState(() => createChatWith(token, profile));
  const dress = useStore(chat);
  const isAdmin = useIsAdmin();
  const close = () => onLayer(null);

  function openLook() {
    onLayer('look');
    chat.look().catch(() => undefined);
  }
  async function applyLook(change: DressChange) {
    close();
    const { theme, font } = change;
    if (!theme && !font) return;
    try {
      await chat.dress(change);
      onChanged();
      onToast(theme && font ? 'Theme and font set' : theme ? 'Chat theme set' : 'Chat font set');
    } catch (error) {
      onToast("Couldn't change that — try again");
      // Tells the sheet, which then leaves the chat's own photo where it is.
      throw error;
    }
  }
  async function toggleMute(flag: 'muted_msgs' | 'muted_calls') {
    close();
    const on = !profile[flag];
    page.patch({ [flag]: on });
    await chat.mute({ [flag]: on }).catch(() => {
      page.patch({ [flag]: !on });
      sayFailed(on ? 'mute' : 'unmute');
    });
  }
  function shareProfile() {
    close();
    share({ message: profileShareText(username) }).catch(() => undefined);
  }
  /** Over all pages, as the profile may be closed by now: nobody may believe that it has worked. */
  const sayFailed = (what: string) => {
    // Another account may be in use by now.
    if (tokenInForce.get() === token) showToast(`Couldn't ${what} @${username} — try again`);
  };
  async function toggleBlock() {
    close();
    try {
      await (isBlocked ? unblockPerson : blockPerson)(token, profile);
    } catch {
      return sayFailed(isBlocked ? 'unblock' : 'block');
    }
    onChanged();
    // After a slow answer a report may be open, which leads back here, or comments, which would close with the profile.
    if (isBlocked || isReporting()) await page.load();
    else if (!isOpenOnPost()) props.onBlocked();
  }
  function report() {
    close();
    openReport({ person: profile, displayName: name });
  }
  async function removeFollower() {
    close();
    const reply = await social.removeFollower(token, profile).catch(() => null);
    if (!reply) return sayFailed('remove');
    page.patch({ follows_me: false });
    onChanged();
  }

  return (
    <>
      <Sheet open={layer === 'menu'} onClose={close} title={name || `@${username}`}>
        <SheetGroup>
          <SheetRow
            icon="text"
            title={nickname ? 'Change nickname' : 'Set nickname'}
            onPress={() => onLayer('nickname')}
          />
          <SheetRow icon="image" title="Theme & font" onPress={openLook} />
          <SheetRow
            icon="bell-off"
            title={profile.muted_msgs ? 'Unmute messages' : 'Mute messages'}
            onPress={() => void toggleMute('muted_msgs')}
          />
          <SheetRow
            icon="phone"
            title={profile.muted_calls ? 'Unmute calls' : 'Mute calls (audio & video)'}
            onPress={() => void toggleMute('muted_calls')}
          />
          {profile.follows_me && (
            <SheetRow icon="user" title="Remove follower" onPress={() => onLayer('removeFollower')} />
          )}
          <SheetRow icon="doc" title="Copy profile link" onPress={() => onLayer('link')} />
          <SheetRow icon="send" title="Share this profile" onPress={shareProfile} />
          <SheetRow icon="ban" title={isBlocked ? 'Unblock' : 'Block'} onPress={() => onLayer('block')} />
        </SheetGroup>
        <SheetGroup>
          <SheetRow icon="flag" title="Report" danger onPress={report} />
          {isAdmin && (
            <AdminSheetRow
              target={{ kind: 'user', username, user_id: profile.user_id }}
              title="Admin tools… (restrict, suspend, see content)"
              onBefore={close}
            />
          )}
        </SheetGroup>
      </Sheet>
      <NicknameDialog
        open={layer === 'nickname'}
        current={nickname}
        name={name}
        token={token}
        person={profile}
        onClose={close}
        onSaved={(next) => {
          onLayer((now) => (now === 'nickname' ? null : now));
          page.patch({ nickname: next });
          onChanged();
          onToast(next ? 'Nickname set' : 'Nickname removed');
        }}
      />
      <ChatCustomizeSheet
        open={layer === 'look'}
        onClose={close}
        themeId={dress.theme}
        fontId={dress.font}
        chatKey={chatPhotoKey.dm(profile.user_id)}
        onApply={applyLook}
      />
      <LinkPopup open={layer === 'link'} username={username} onClose={close} />
      <Confirm
        open={layer === 'block'}
        title={isBlocked ? `Unblock @${username}?` : `Block @${username}?`}
        message={
          isBlocked
            ? 'They will be able to find your profile and follow you again.'
            : "They won't be able to find your profile, your posts or search for you, and you won't see theirs. They won't be told. You can unblock any time from Settings."
        }
        confirmLabel={isBlocked ? 'Unblock' : 'Block'}
        destructive={!isBlocked}
        onCancel={close}
        onConfirm={() => void toggleBlock()}
      />
      <Confirm
        open={layer === 'removeFollower'}
        title={`Remove @${username} from your followers?`}
        message="We won't tell them they've been removed."
        confirmLabel="Remove"
        destructive
        onCancel={close}
        onConfirm={() => void removeFollower()}
      />
    </>
  );
}
