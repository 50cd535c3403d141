/*
 * Shows the messages people sent to support, either those waiting or those answered, and lets an
 * administrator reply or delete. The inbox passed in owns the chosen box, the tickets, the busy
 * flag and the drafts, so nothing typed is kept in a row. Each letter goes to the inbox and comes
 * back as the value of the field, and sending names only the ticket, as the inbox already has the
 * words. Deleting is handed to the caller.
 */
import { FlatList, StyleSheet, Text, TextInput, View } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { AdminSupportTicket } from '#/contract/admin';
import { agoText } from '#/lib/agoText';
import { PullRefresh } from '#/platform/pullRefresh';
import { written } from '#/shared/written';
import { AdminCard, Chip, Chips, Shots } from './pieces';
import type { SupportInbox } from './useSupportInbox';

interface Props {
  inbox: SupportInbox;
  error: string;
  /**
   * Gets the whole ticket; nothing is removed from the list here.
   */
  onDelete: (ticket: AdminSupportTicket) => void;
}

export function SupportTab({ inbox, error, onDelete }: Props) {
  const theme = useTheme();
  // Added to the bottom padding of the list, so that the last ticket's field and buttons can be
  // scrolled clear of the keyboard.
  const keyboard = useKeyboardHeight();
  // Null tickets mean loading. An empty array shows the failure, the error or the text for an
  // empty box, in that order.
  const { box, tickets, failure } = inbox;
  const none = box === 'pending' ? 'No messages waiting.' : 'Nothing sent yet.';
  // Drafts and the busy flag are not part of the tickets, so extraData names them: that is how a
  // FlatList learns that rows must be drawn again though its data is the same. Without it a field
  // could lag behind what is typed.
  return (
    <>
      <Chips>
        <Chip label="Pending" selected={box === 'pending'} onPress={() => inbox.choose('pending')} />
        <Chip label="Sent" selected={box === 'sent'} onPress={() => inbox.choose('sent')} />
      </Chips>
      <FlatList
        data={tickets ?? []}
        extraData={[inbox.drafts, inbox.busy]}
        keyExtractor={({ id }) => id}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[styles.list, { paddingBottom: 40 + keyboard }]}
        refreshControl={<PullRefresh refreshing={false} onRefresh={inbox.load} />}
        ListEmptyComponent={<Empty loading={!tickets}>{failure || error || none}</Empty>}
        ListFooterComponent={
          error && tickets?.length ? (
            <Text style={[styles.error, { color: theme.notify }]}>{error}</Text>
          ) : null
        }
        renderItem={({ item }) => <Ticket ticket={item} inbox={inbox} onDelete={() => onDelete(item)} />}
      />
    </>
  );
}

interface TicketProps {
  ticket: AdminSupportTicket;
  inbox: SupportInbox;
  /**
   * Already bound to its ticket by the list, so the row calls it without arguments.
   */
  onDelete: () => void;
}

function Ticket({ ticket, inbox, onDelete }: TicketProps) {
  const theme = useTheme();
  // The status decides the lower half: a sent ticket shows the reply and its age, any other an
  // input field. The send button appears for a pending ticket alone, the delete button for all.
  const { id, user, text, shots, status, reply, replied_at, created_at } = ticket;
  // Drafts are kept by ticket id, so a row scrolled out and mounted again finds its text. The
  // empty string keeps the field controlled before the first letter.
  const draft = inbox.drafts[id] ?? '';
  // Blocks and fades the send button. A busy inbox blocks it too, but without fading, and does so
  // in all tickets at once, since the flag belongs to the inbox.
  const isEmpty = !written(draft);
  // The input keeps accepting text while a reply is being sent, as only the send button looks at
  // the busy flag.
  return (
    <AdminCard>
      <View style={styles.line}>
        <Text style={[styles.name, { color: theme.text }]}>@{user.username}</Text>
        <Text style={[styles.small, { color: theme.text3 }]}>{agoText(created_at)}</Text>
      </View>
      <Text style={[styles.text, { color: theme.text }]}>{text}</Text>
      <Shots ids={shots} />
      {status === 'sent' ? (
        <View style={[styles.reply, { backgroundColor: theme.fillPress }]}>
          <Text style={[styles.small, styles.label, { color: theme.text2 }]}>
            {`Your reply · ${agoText(replied_at)}`}
          </Text>
          <Text style={[styles.text, { color: theme.text }]}>{reply}</Text>
        </View>
      ) : (
        <TextInput
          accessibilityLabel={`Reply to ${user.username}`}
          multiline
          placeholder="Write your reply…"
          placeholderTextColor={theme.text3}
          value={draft}
          onChangeText={(next) => inbox.draft(id, next)}
          style={[styles.input, { color: theme.text, backgroundColor: theme.fill }]}
        />
      )}
      <View style={styles.buttons}>
        {status === 'pending' && (
          <Touchable
            givesWay
            disabled={inbox.busy || isEmpty}
            onPress={() => void inbox.reply(id)}
            style={[styles.button, { backgroundColor: theme.primary }, isEmpty && styles.faded]}
          >
            <Text style={[styles.buttonText, styles.white]}>Send reply</Text>
          </Touchable>
        )}
        <Touchable onPress={onDelete} style={[styles.button, { backgroundColor: theme.fill }]}>
          <Text style={[styles.buttonText, { color: theme.notify }]}>Delete</Text>
        </Touchable>
      </View>
    </AdminCard>
  );
}

/**
 * The input sets textAlignVertical because Android otherwise centres the text of a tall multiline
 * field. Both buttons take an equal share of the row, so Delete fills it alone on a sent ticket.
 */
const styles = StyleSheet.create({
  list: { paddingHorizontal: 16, paddingTop: 6 },
  error: { fontSize: 14, lineHeight: 20, marginVertical: 8 },
  line: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  name: { fontSize: 15, fontWeight: '700' },
  small: { fontSize: 12 },
  label: { fontWeight: '700', textTransform: 'uppercase' },
  text: { fontSize: 14.5, lineHeight: 20, marginTop: 6 },
  reply: { borderRadius: 14, padding: 12, marginTop: 12 },
  input: {
    minHeight: 76,
    borderRadius: 14,
    padding: 12,
    marginTop: 12,
    fontSize: 14.5,
    textAlignVertical: 'top',
  },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 12 },
  button: { flex: 1, height: 42, borderRadius: 21, alignItems: 'center', justifyContent: 'center' },
  faded: { opacity: 0.45 },
  buttonText: { fontSize: 14, fontWeight: '700' },
  white: { color: '#ffffff' },
});
