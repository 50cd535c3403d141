import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChatBackground } from '#/components/chat/ChatBackground';
import { ChatLookContext, useChatLook } from '#/components/chat/colors';
import { ChatCoveredContext } from '#/components/chat/covered';
import type { ListHandle } from '#/components/chat/MessageList';
import { Confirm } from '#/components/overlay/Confirm';
import { useHidden } from '#/components/overlay/OverlayHost';
import { LiftView } from '#/components/page/LiftView';
import { useTheme } from '#/components/theme';
import { useAfter } from '#/components/useAfter';
import type { CalledGroup } from '#/lib/calls/call';
import { chatPhotoKey } from '#/lib/chat/chatPhotos';
import { groupChat, groupCleared } from '#/lib/chat/conversation/open';
import { chatList } from '#/lib/chat/list/chatList';
import { useChatList } from '#/lib/chat/list/useChatList';
import type { OpenGroupRequest } from '#/lib/chat/openGroup';
import { errorText } from '#/lib/errorText';
import { useCloseWithOthers } from '#/lib/overlayCount';
import type { Person } from '#/lib/person';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { usePlace } from '#/lib/usePlace';
import type { Session } from '#/sessionStore';
import { social } from '#/social';
import { ChatCustomizeSheet } from '../chatlook/ChatCustomizeSheet';
import { muteGroup } from '../messages/chatActs';
import { CallBanner } from './CallBanner';
import { GroupFooter } from './GroupFooter';
import { GroupHeader } from './GroupHeader';
import { GroupInfoModal } from './GroupInfoModal';
import { GroupMenu } from './GroupMenu';
import { GroupMessages } from './GroupMessages';
import { GroupTypingBar } from './GroupTypingBar';

export interface GroupChatPageProps {
  group: OpenGroupRequest;
  /** False while the page slides out. */
  open: boolean;
  /** Something lies over the page. */
  covered: boolean;
  token: string;
  session: Session;
  onClose: () => void;
  onGroupCall: (group: CalledGroup, video: boolean, isStillHere: () => boolean) => void;
  onOpenUser: (person: Person) => void;
}

type Layer = 'menu' | 'info' | 'look' | 'leave';

/** What takes long to draw comes when the page has begun to slide. */
const CONTENT_AFTER_MS = 50;
const SCENE_AFTER_MS = 300;

export function GroupChatPage(props: GroupChatPageProps) {
  const { group: asked, open, token, session, onClose, onGroupCall, onOpenUser } = props;
  const { group_id } = asked;
  const theme = useTheme();
  const [chat] = useState(() => groupChat({ token, username: session.user.username }, group_id));
  const { group, members, call } = useStore(chat, ({ head }) => head);
  const phase = useStore(chat, (state) => state.phase);
  const [layer, setLayer] = useState<Layer | null>(null);
  const list = useRef<ListHandle>(null);
  const ready = useAfter(CONTENT_AFTER_MS);
  const settled = useAfter(SCENE_AFTER_MS);

  useLayoutEffect(() => (open ? chat.open() : undefined), [chat, open]);
  const isHidden = useHidden();
  const covered = props.covered || isHidden;
  useEffect(() => chat.setCovered(covered), [chat, covered]);
  useCloseWithOthers(open, (staysOpen) => staysOpen(chat.key) || chat.leadAway());
  const close = useEffectEvent(onClose);
  useEffect(() => {
    // Looks once more: for a user who has been taken into the group again, the page stays.
    if (open && phase === 'gone' && chat.get().phase === 'gone') close();
  }, [chat, phase, open]);

  const name = group?.name ?? asked.name;
  const listed = useChatList(
    token,
    ({ groups }) => groups.find((row) => row.group_id === group_id)?.muted_msgs,
  );
  const silenced = listed ?? group?.silenced ?? false;
  const silence = (on: boolean) => void muteGroup(token, group_id, on);

  const themeId = useStore(chat, (state) => state.theme);
  const fontId = useStore(chat, (state) => state.font);
  const photoKey = chatPhotoKey.group(group_id);
  const { theme: dress, look, photo } = useChatLook({ theme: themeId, font: fontId }, 'card', photoKey);
  const { ink } = look;
  const faint = ink ? (dress.dark ? 'rgba(255,255,255,0.75)' : 'rgba(20,20,20,0.6)') : theme.text3;

  const startHere = usePlace(`${group_id} ${open}`);
  const enterCall = (video: boolean, joins = false) =>
    onGroupCall({ group_id, name, joins }, video, startHere());
  /** Shows a failure above the composer, or over all pages once the user has left this one. */
  const tell = (text: string, isStillHere: () => boolean) =>
    isStillHere() ? chat.setStatus(text) : showToast(text);

  async function wear({ theme: chosen, font: typeface }: { theme: string | null; font: string | null }) {
    setLayer(null);
    const next = { theme: chosen ?? themeId, font: typeface ?? fontId };
    const isStillHere = startHere();
    const saved = social.groupLook(token, group_id, next.theme, next.font);
    chat.setLook(next, saved);
    try {
      await saved;
    } catch (error) {
      // The next load brings the old look back.
      tell("Couldn't change that — try again", isStillHere);
      // The sheet then leaves the group's own photo where it is.
      throw error;
    }
  }
  function left() {
    groupCleared(token, group_id);
    chatList(token).takeOut(group_id);
    onClose();
  }
  async function leave() {
    setLayer(null);
    const isStillHere = startHere();
    try {
      await social.groupLeave(token, group_id);
      left();
    } catch (error) {
      tell(errorText(error, 'Something went wrong'), isStillHere);
    }
  }

  return (
    <ChatLookContext value={look}>
      <View style={styles.page}>
        <ChatBackground theme={dress} photo={photo} ready={open && settled} hold={!open} />
        <GroupHeader
          name={name}
          avatarRef={group ? group.avatar_ref : asked.avatar_ref}
          people={group && members.length}
          silenced={silenced}
          color={ink?.otherText ?? theme.text}
          faint={faint}
          onBack={onClose}
          onInfo={group ? () => setLayer('info') : undefined}
          onCall={enterCall}
          onMenu={() => setLayer('menu')}
        />
        {ready && (
          <LiftView>
            <CallBanner call={call} onJoin={(video) => enterCall(video, true)} />
            <ChatCoveredContext value={covered}>
              <GroupMessages chat={chat} me={session.user} list={list} onOpenUser={onOpenUser} />
              <GroupTypingBar groupId={group_id} />
              <GroupFooter
                chat={chat}
                open={open}
                covered={covered}
                onSend={() => list.current?.toNewest()}
              />
            </ChatCoveredContext>
          </LiftView>
        )}
        <GroupMenu
          open={layer === 'menu'}
          onClose={() => setLayer(null)}
          title={name}
          silenced={silenced}
          onInfo={() => group && setLayer('info')}
          onLook={group?.is_admin ? () => setLayer('look') : undefined}
          onSilence={silence}
          onLeave={() => setLayer('leave')}
        />
        <Confirm
          open={layer === 'leave'}
          title="Leave this group?"
          message="You will stop getting its messages."
          confirmLabel="Leave"
          destructive
          onCancel={() => setLayer(null)}
          onConfirm={() => void leave()}
        />
        <ChatCustomizeSheet
          open={layer === 'look'}
          onClose={() => setLayer(null)}
          themeId={themeId}
          fontId={fontId}
          chatKey={photoKey}
          onApply={wear}
        />
        {group && (
          <GroupInfoModal
            open={layer === 'info'}
            onClose={() => setLayer(null)}
            token={token}
            session={session}
            group={group}
            members={members}
            onData={(state) => {
              chat.patchHead(state);
              void chatList(token).loadSoon();
            }}
            onLeft={left}
            silenced={silenced}
            onSilence={silence}
            onOpenUser={onOpenUser}
          />
        )}
      </View>
    </ChatLookContext>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
