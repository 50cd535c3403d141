import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChatBackground } from '#/components/chat/ChatBackground';
import { ChatLookContext, useChatLook } from '#/components/chat/colors';
import { ChatCoveredContext } from '#/components/chat/covered';
import { MaskedFade } from '#/components/chat/MaskedFade';
import type { ListHandle } from '#/components/chat/MessageList';
import { useHidden } from '#/components/overlay/OverlayHost';
import { LiftView } from '#/components/page/LiftView';
import { useTheme } from '#/components/theme';
import { useAfter } from '#/components/useAfter';
import { chatPhotoKey } from '#/lib/chat/chatPhotos';
import { useChatLookOf } from '#/lib/chat/chatLookBus';
import { directChat } from '#/lib/chat/conversation/open';
import type { Convo } from '#/lib/chat/convo';
import { useCloseWithOthers } from '#/lib/overlayCount';
import type { Person } from '#/lib/person';
import { useStore } from '#/lib/store';
import { usePlace } from '#/lib/usePlace';
import { stopActivePlayback } from '#/lib/voice/audio';
import { hideKeyboard } from '#/platform/keyboard';
import { Standing } from './Standing';
import { ThreadFooter } from './ThreadFooter';
import { ThreadHeader } from './ThreadHeader';
import { ThreadMessages } from './ThreadMessages';
import { useNextProfiles } from './useNextProfiles';
import { useUpkeep } from './useUpkeep';

export interface ThreadProps {
  token: string;
  meUsername: string;
  /** Another page of the shell lies over this one: nothing counts as read. */
  covered?: boolean;
  /** Loads again at each change. */
  refreshKey: number;
  onClose: () => void;
  onStartCall: (convo: Convo, video: boolean, isStillHere: () => boolean) => void;
  onOpenProfile: (person: Person) => void;
  onRead: () => void;
  onRequestResolved: (accepted: boolean) => void;
}

interface Props extends ThreadProps {
  convo: Convo;
  /** False while the page slides out. */
  open: boolean;
}

const LIST_AFTER_MS = 140;
const SCENE_AFTER_MS = 300;
/** A change that was made elsewhere may still be on its way to the server. */
const REFRESH_AFTER_MS = 600;
/** The server's event makes the chat load itself; the new `refreshKey` reaches the page up to so much later. */
const DRAWN_WITHIN_MS = 100;

/** The page of one chat. Another person is another page. */
export function Thread(props: Props) {
  const { convo, open, token, meUsername, refreshKey, onClose, onOpenProfile } = props;
  const isHidden = useHidden();
  const covered = props.covered || isHidden;
  const theme = useTheme();
  const [chat] = useState(() => directChat({ token, username: meUsername }, convo));
  const head = useStore(chat, (state) => state.head);
  const list = useRef<ListHandle>(null);
  const listStands = useAfter(LIST_AFTER_MS);
  const settled = useAfter(SCENE_AFTER_MS);

  useLayoutEffect(() => (open ? chat.open() : undefined), [chat, open]);
  useEffect(() => chat.setCovered(covered), [chat, covered]);
  useCloseWithOthers(open, (staysOpen) => staysOpen(chat.key) || chat.leadAway());
  useUpkeep(open, token, head.peer.user_id);
  useNextProfiles(open, token, chat);
  useRefresh(chat.refresh, open, refreshKey);
  useReads(chat, open && !covered, props.onRead);

  const themeId = useStore(chat, (state) => state.theme);
  const fontId = useStore(chat, (state) => state.font);
  const photoKey = chatPhotoKey.dm(head.peer.user_id);
  const { theme: dress, look, photo } = useChatLook({ theme: themeId, font: fontId }, 'fill', photoKey);
  useChatLookOf(head.peer.user_id, chat.setLook);
  const footerLook = useMemo(() => ({ ...look, font: undefined }), [look]);
  const colors = {
    text: look.ink?.otherText ?? theme.text,
    faint: !look.ink ? theme.text3 : dress.dark ? 'rgba(255,255,255,0.75)' : 'rgba(20,20,20,0.6)',
    edge: !look.ink ? theme.bg : dress.dark ? '#2a2a2a' : '#fff',
  };

  // A message far up stays in sight while the user answers it; a new look shows from the newest message on.
  const replyTo = useStore(chat, (state) => state.replyTo);
  useEffect(() => (replyTo ? list.current?.holdPlace() : undefined), [replyTo]);
  useEffect(() => list.current?.toNewest(), [themeId]);

  const startHere = usePlace(`${chat.key} ${open}`);
  const call = (video: boolean) =>
    props.onStartCall({ thread_id: head.threadId, user: head.peer }, video, startHere());
  const toNewest = () => list.current?.toNewest();
  function openProfile() {
    hideKeyboard();
    stopActivePlayback(450);
    onOpenProfile(head.peer);
  }
  return (
    <ChatLookContext value={look}>
      <View style={[styles.page, { backgroundColor: theme.bg }]}>
        <ChatBackground theme={dress} photo={photo} ready={settled || !open} hold={!open} />
        <ThreadHeader
          head={head}
          token={token}
          colors={colors}
          onBack={onClose}
          onProfile={openProfile}
          onCall={call}
        />
        {listStands && (
          <LiftView
            overlay={!dress.art && !dress.bright && <MaskedFade color={dress.colors?.[0] ?? theme.bg} />}
          >
            <ChatCoveredContext value={covered}>
              <ThreadMessages
                chat={chat}
                open={open}
                token={token}
                meUsername={meUsername}
                list={list}
                faint={colors.faint}
                onOpenProfile={onOpenProfile}
              />
              <ChatLookContext value={footerLook}>
                <Standing
                  chat={chat}
                  token={token}
                  colors={colors}
                  onResolved={props.onRequestResolved}
                  onClose={onClose}
                >
                  <ThreadFooter chat={chat} open={open} onSend={toNewest} />
                </Standing>
              </ChatLookContext>
            </ChatCoveredContext>
          </LiftView>
        )}
      </View>
    </ChatLookContext>
  );
}

function useRefresh(refresh: (since: number) => Promise<void>, open: boolean, key: number): void {
  const seen = useRef(key);
  useEffect(() => {
    if (!open || seen.current === key) return undefined;
    const changedAt = Date.now() - DRAWN_WITHIN_MS;
    const timer = setTimeout(() => {
      seen.current = key;
      void refresh(Date.now() - changedAt);
    }, REFRESH_AFTER_MS);
    return () => clearTimeout(timer);
  }, [refresh, open, key]);
}

/** Tells the shell when something may have been read. */
function useReads(chat: ReturnType<typeof directChat>, seen: boolean, onRead: () => void): void {
  const newest = useStore(chat, ({ phase, rows }) =>
    phase === 'loaded' ? (rows.findLast(({ from }) => from === 'them')?.id ?? '') : null,
  );
  const read = useEffectEvent(onRead);
  useEffect(() => {
    if (seen && newest !== null) read();
  }, [seen, newest]);
}

const styles = StyleSheet.create({ page: { flex: 1 } });
