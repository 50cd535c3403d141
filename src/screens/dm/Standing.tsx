import { useContext, useState, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AimShield } from '#/components/aim';
import { ChatLookContext } from '#/components/chat/colors';
import { Confirm } from '#/components/overlay/Confirm';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useAfter } from '#/components/useAfter';
import type { DirectChat } from '#/lib/chat/conversation/types';
import { errorText } from '#/lib/errorText';
import { fromLeft } from '#/lib/fromLeft';
import { insist } from '#/lib/insist';
import { blockPerson, unblockPerson } from '#/lib/profiles/block';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { usePlace } from '#/lib/usePlace';
import { social } from '#/social';

interface Props {
  chat: DirectChat;
  token: string;
  /** Over the chat's background. */
  colors: { text: string; faint: string };
  onResolved: (accepted: boolean) => void;
  onClose: () => void;
  /** The composer, for when nothing keeps the two from writing. */
  children: ReactNode;
}

/** Nobody reaches for what has just opened sooner. */
const AIMED_MS = 500;

/** How the two stand: a request that waits for an answer, a block, or nothing that keeps them from writing. */
export function Standing({ chat, token, colors, onResolved, onClose, children }: Props) {
  const { bottom } = useSafeAreaInsets();
  const { threadId, peer, block, accepted, waiting } = useStore(chat, ({ head }) => head);
  const asks = useStore(chat, ({ rows }) => !accepted && rows.some(({ from }) => from === 'them'));
  const hasStood = useAfter(AIMED_MS);
  const [rejecting, setRejecting] = useState(false);
  const { username } = peer;
  const startHere = usePlace(chat.key);

  /** Accepts or rejects the request. Returns false when the server didn't get that: the request waits on. */
  async function resolve(accepts: boolean): Promise<boolean> {
    if (!threadId) return false;
    const send = () =>
      accepts ? social.dmFlag(token, threadId, { accepted: true }) : social.dmReject(token, threadId);
    try {
      await insist<unknown>(send);
    } catch (error) {
      showToast(errorText(error));
      return false;
    }
    onResolved(accepts);
    return true;
  }
  const accept = async () => (await resolve(true)) && chat.patchHead({ accepted: true });
  const reject = async () => (await resolve(false)) && setRejecting(true);
  async function blockThem() {
    const isStillHere = startHere();
    setRejecting(false);
    try {
      await blockPerson(token, peer);
      if (isStillHere()) onClose();
    } catch (error) {
      showToast(errorText(error));
    }
  }
  async function unblock() {
    chat.patchHead({ block: null });
    try {
      await unblockPerson(token, peer);
      void chat.refresh();
    } catch (error) {
      chat.patchHead({ block: 'me' });
      showToast(errorText(error));
    }
  }

  const { ink } = useContext(ChatLookContext);
  // Over a scene or a photo the panel is a card.
  const panel = [
    styles.panel,
    ink
      ? [styles.card, { backgroundColor: ink.otherBubble, marginBottom: bottom + 10 }]
      : { paddingBottom: bottom + 16 },
  ];
  const text = (words: string) => <Text style={[styles.text, { color: colors.text }]}>{words}</Text>;
  const standing = () => {
    if (asks) {
      return (
        <View style={panel}>
          {text(
            fromLeft(
              `${peer.name || username} messaged you. Accept to let them message you (and reply back), or reject the request.`,
            ),
          )}
          <View style={styles.buttons}>
            <Choice title="Reject" onPress={() => void reject()} />
            <Choice title="Accept" primary onPress={() => void accept()} />
          </View>
          <InPlaceOfComposer hasStood={hasStood} />
        </View>
      );
    }
    if (waiting) {
      return (
        <View style={panel}>
          {text(`Message request sent. You can send more messages after @${username} accepts your request.`)}
        </View>
      );
    }
    if (!block) return children;
    const mine = block === 'me';
    return (
      <View style={panel}>
        <Text style={[styles.title, { color: colors.text }]}>
          {mine ? 'You blocked this account' : "You can't reply to this conversation"}
        </Text>
        <Text style={[styles.text, { color: colors.faint }]}>
          {mine ? 'Unblock them to send messages again.' : 'You can no longer message or call this account.'}
        </Text>
        {mine && (
          <View style={styles.buttons}>
            <Choice title="Unblock" primary onPress={() => void unblock()} />
          </View>
        )}
      </View>
    );
  };
  return (
    <>
      {standing()}
      <Confirm
        open={rejecting}
        title="Block this account?"
        message="They won't be able to message you again."
        confirmLabel="Block"
        destructive
        onCancel={() => {
          setRejecting(false);
          onClose();
        }}
        onConfirm={() => void blockThem()}
      />
    </>
  );
}

/** On a slow line the composer has stood there for so long that somebody may be about to write. */
function InPlaceOfComposer({ hasStood }: { hasStood: boolean }) {
  const [isLate] = useState(hasStood);
  return isLate && <AimShield />;
}

function Choice({ title, primary, onPress }: { title: string; primary?: boolean; onPress: () => void }) {
  const theme = useTheme();
  const [ground, color] = primary ? [theme.primary, '#fff'] : [theme.fill, theme.notify];
  return (
    <Touchable pressedOpacity={0.8} onPress={onPress} style={[styles.choice, { backgroundColor: ground }]}>
      <Text style={[styles.choiceText, { color }]}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  panel: { alignItems: 'center', gap: 10, paddingTop: 14, paddingHorizontal: 24 },
  card: { marginHorizontal: 12, paddingBottom: 14, borderRadius: 20 },
  title: { fontSize: 15, fontWeight: '700', textAlign: 'center' },
  text: { fontSize: 13, lineHeight: 18, textAlign: 'center' },
  buttons: { alignSelf: 'stretch', flexDirection: 'row', justifyContent: 'center', gap: 10 },
  choice: {
    flex: 1,
    maxWidth: 240,
    height: 42,
    borderRadius: 21,
    alignItems: 'center',
    justifyContent: 'center',
  },
  choiceText: { fontSize: 14.5, fontWeight: '700' },
});
