import {
  useContext,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
  type Ref,
} from 'react';
import { Animated, StyleSheet, TextInput, View } from 'react-native';
import type { Conversation } from '#/lib/chat/conversation/types';
import { useStore } from '#/lib/store';
import { keyboardsEcho, setInputText } from '#/platform/keyboard';
import { NATIVE } from '#/platform/motion';
import { GROWING } from '#/platform/textField';
import { written } from '#/shared/written';
import { Icon } from '../icons/Icon';
import { IconButton } from '../IconButton';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { MENU_GONE_MS } from '../page/useFieldNext';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';
import { ChatLookContext, useChatColors } from './colors';
import { ChatCoveredContext } from './covered';
import { PickLimitNotice } from './PickLimitNotice';

export interface ComposerHandle {
  focus(): void;
}

interface Props {
  ref?: Ref<ComposerHandle>;
  chat: Pick<
    Conversation<unknown>,
    'get' | 'subscribe' | 'type' | 'typed' | 'excess' | 'send' | 'fieldFocused'
  >;
  /** Of the field. */
  ground: string;
  /** The colour of words on the field and of icons beside it; absent on the app's own background. */
  color?: string;
  onAttach: () => void;
  onMic: () => void;
  /** A message goes out: the list shows its newest end. */
  onSend: () => void;
}

const DIM = 0.45;
/** Some keyboards put a text that was just sent back, with the first letter of the next one. */
const ECHO_MS = 6_000;
const CLEARED_AGAIN_MS = [40, 140, 320];

/** Where messages are written. What is typed draws nothing anew; the chat keeps it. */
export function Composer({ ref, chat, ground, color, onAttach, onMic, onSend }: Props) {
  const theme = useTheme();
  const { font } = useChatColors();
  const onPicture = useContext(ChatLookContext).ink !== null;
  const input = useRef<TextInput>(null);
  const change = useStore(chat, ({ field }) => field.change);
  const [first] = useState(() => ({ text: chat.typed(), change }));
  const sent = useRef({ text: '', at: 0, checked: true });
  const { opacity, excess, light } = useLight(chat);
  const isBeneath = useContext(ChatCoveredContext);
  // On a phone the keyboard would come up over the page that lies there.
  const focus = () => (isBeneath ? undefined : input.current?.focus());
  const write = useEffectEvent(focus);
  useImperativeHandle(ref, () => ({ focus }));

  // The chat puts a text into the field: an edit begins, or something came back unsent.
  useEffect(() => {
    if (change === first.change) return undefined;
    // Keys that came together may have changed it since.
    const text = chat.typed();
    setInputText(input.current, text);
    light();
    if (!text) return undefined;
    // Whoever goes on writing there isn't the keyboard, even if it is what was just sent.
    sent.current.checked = true;
    write();
    // A browser refuses the focus to a field that the menu with "Edit" still lies over.
    const timer = setTimeout(() => write(), MENU_GONE_MS);
    return () => clearTimeout(timer);
  }, [chat, change, first, light]);

  function typed(text: string) {
    const { text: before, at, checked } = sent.current;
    sent.current.checked = true;
    const echoes =
      keyboardsEcho &&
      !checked &&
      Date.now() - at < ECHO_MS &&
      text.length > before.length &&
      text.startsWith(before);
    const kept = echoes ? text.slice(before.length) : text;
    if (echoes) setTimeout(() => chat.typed() === kept && setInputText(input.current, kept));
    chat.type(kept);
    light();
  }
  function send() {
    const text = chat.typed();
    if (!written(text) || chat.excess() > 0) return;
    sent.current = { text, at: Date.now(), checked: false };
    const clear = () => setInputText(input.current, '');
    clear();
    for (const ms of CLEARED_AGAIN_MS) setTimeout(() => chat.typed() === '' && clear(), ms);
    onSend();
    chat.send(text, true);
    light();
  }
  const tooMuch = excess > 0 ? `Too long by ${excess} character${excess === 1 ? '' : 's'}` : '';
  return (
    <View>
      <PickLimitNotice text={tooMuch} />
      <View style={styles.row}>
        <IconButton
          icon="image"
          label="Attach"
          size={32}
          style={styles.beside}
          iconSize={23}
          strokeWidth={1.9}
          reach={8}
          color={color ?? theme.text2}
          // Scenes and photos may have any colour behind the buttons.
          ground={onPicture ? ground : undefined}
          onPress={onAttach}
        />
        <View style={[styles.field, { backgroundColor: ground }]}>
          <TextInput
            ref={input}
            accessibilityLabel="Message"
            placeholder="Message…"
            placeholderTextColor={color ?? theme.text2}
            defaultValue={first.text}
            multiline
            onChangeText={typed}
            onFocus={chat.fieldFocused}
            style={[styles.input, GROWING, { color: color ?? theme.text }, font]}
          />
          <IconButton
            icon="mic"
            label="Record a voice message"
            givesWay
            size={32}
            iconSize={20}
            strokeWidth={1.9}
            reach={10}
            color={color ?? theme.text2}
            onPress={onMic}
            style={styles.beside}
          />
        </View>
        <SendButton opacity={opacity} ground={onPicture ? ground : undefined} onPressIn={send} />
      </View>
    </View>
  );
}

/** In a browser a press waits a moment to begin, and would take the focus. */
const AT_ONCE = {
  delayPressIn: 0,
  onMouseDown: (event: { preventDefault(): void }) => event.preventDefault(),
};

interface SendProps {
  opacity: Animated.Value | number;
  /** What shows through it. */
  ground?: string;
  /** When the finger comes down. */
  onPressIn?: () => void;
  /** When it has left: for a button that goes, so that the rest of the touch meets nothing in its place. */
  onPress?: () => void;
}

/** The button that sends a message. It leaves the field its focus. */
export function SendButton({ opacity, ground, ...press }: SendProps) {
  return (
    <View style={[styles.disc, styles.sendPlace, { backgroundColor: ground }]}>
      <Animated.View style={{ opacity }}>
        <Touchable label="Send" reach={6} {...press} {...AT_ONCE} style={[styles.disc, styles.send]}>
          <Icon name="send" size={16} color="#fff" strokeWidth={2.2} />
        </Touchable>
      </Animated.View>
    </View>
  );
}

/** The send button is lit while there is something to send that one message takes. */
function useLight(chat: Props['chat']) {
  const [excess, setExcess] = useState(chat.excess);
  const mayGo = () => written(chat.typed()) !== '' && chat.excess() === 0;
  const opacity = useAnimatedValue(mayGo() ? 1 : DIM);
  const [light] = useState(() => {
    let lit = mayGo();
    return () => {
      setExcess(chat.excess());
      const on = mayGo();
      if (on === lit) return;
      lit = on;
      Animated.timing(opacity, { toValue: on ? 1 : DIM, duration: 80, useNativeDriver: NATIVE }).start();
    };
  });
  return { opacity, excess, light };
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  // All stands in the middle of a field of one line.
  beside: { marginBottom: 4 },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'flex-end',
    borderRadius: 22,
    paddingLeft: 16,
    paddingRight: 4,
  },
  input: {
    flex: 1,
    minWidth: 0,
    alignSelf: 'center',
    fontSize: 14,
    paddingVertical: 10,
    maxHeight: 110,
  },
  disc: { width: 36, height: 36, borderRadius: 18 },
  sendPlace: { marginBottom: 2 },
  send: { backgroundColor: '#ff7a4d', alignItems: 'center', justifyContent: 'center' },
});
