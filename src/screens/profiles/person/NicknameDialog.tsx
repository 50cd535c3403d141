import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useTheme } from '#/components/theme';
import type { Peer } from '#/lib/chat/convo';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
import { useWriting } from '#/lib/useWriting';
import { written } from '#/shared/written';
import { social } from '#/social';
import { nicknameHint } from './nicknameLimits';
import { CardButton, PopupCard } from './PopupCard';

interface FormProps {
  /** The nickname in use. */
  current: string | null;
  /** The person's own name. */
  name: string;
  token: string;
  person: Peer;
  onClose: () => void;
  /** null: taken away. */
  onSaved: (nickname: string | null) => void;
}

export function NicknameDialog({ open, ...props }: FormProps & { open: boolean }) {
  return (
    <PopupCard open={open} title="Nickname" onClose={props.onClose}>
      <Form key={props.current} {...props} />
    </PopupCard>
  );
}

function Form({ current, name, token, person, onClose, onSaved }: FormProps) {
  const theme = useTheme();
  const about = `nickname ${token} ${person.user_id ?? person.username}`;
  const [text, setText, writing] = useWriting(true, about, current ?? '');
  const { busy, error, run } = useAction();
  const hint = nicknameHint(text);
  const wanted = written(text);

  const save = (nickname: string) =>
    run(
      async () => {
        const reply = await writing.save(() => social.setNickname(token, person, nickname));
        onSaved(reply.nickname || null);
      },
      { failed: "Couldn't save that nickname.", later: () => showToast("Couldn't save that nickname") },
    );
  return (
    <>
      <Text style={[styles.line, { color: theme.text2 }]}>
        Replaces {name || 'their name'} in your chats. They&apos;ll see a note that you set it.
      </Text>
      <TextInput
        autoFocus
        accessibilityLabel="Nickname"
        value={text}
        onChangeText={setText}
        placeholder="Add a nickname"
        placeholderTextColor={theme.text3}
        style={[
          styles.field,
          {
            color: theme.text,
            backgroundColor: theme.group,
            borderColor: hint ? theme.notify : theme.hairline,
          },
        ]}
      />
      {!!hint && <Text style={[styles.line, { color: theme.text2 }]}>{hint}</Text>}
      {!!error && <Text style={[styles.line, { color: theme.notify }]}>{error}</Text>}
      <View style={styles.buttons}>
        {current ? (
          <CardButton title="Remove" look="danger" disabled={busy} onPress={() => void save('')} />
        ) : (
          <CardButton title="Cancel" onPress={onClose} />
        )}
        <CardButton
          title="Save"
          look="primary"
          disabled={busy || hint !== '' || wanted === ''}
          onPress={() => void save(wanted)}
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  line: { fontSize: 13.5, lineHeight: 19 },
  field: { height: 46, borderRadius: 12, borderWidth: 1, paddingHorizontal: 12, fontSize: 16 },
  buttons: { flexDirection: 'row', gap: 10 },
});
