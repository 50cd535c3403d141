import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { PostView } from '#/api/postView';
import { AppModal } from '#/components/overlay/AppModal';
import { BackButton } from '#/components/page/BackButton';
import { useTheme } from '#/components/theme';
import { useShown } from '#/components/useShown';
import type { SharedVoicePost } from '#/contract/chat';
import type { VoicePostRecord } from '#/contract/voice';
import { accountInForce } from '#/lib/accountInForce';
import type { Person } from '#/lib/person';
import { usePost } from '#/lib/posts/usePost';
import { COMES_LATER } from '#/lib/unreached';
import { social, toPostView } from '#/social';
import { VoicePost } from './card/VoicePost';

interface Props {
  /** Of the voice post. */
  id: string;
  /** Shown until the server has answered. */
  initial?: SharedVoicePost;
  token: string;
  /** The reader's username. */
  me: string;
  onClose: () => void;
  onOpenUser?: (person: Person) => void;
}

/** One voice post on a page of its own. Drawn while it is open. */
export function VoicePostModal(props: Props) {
  return (
    <AppModal visible animationType="slide" statusBarTranslucent onRequestClose={props.onClose}>
      <Page key={`${props.token} ${props.id}`} {...props} />
    </AppModal>
  );
}

const MISSING = { gone: 'This post is no longer available', unreached: COMES_LATER };

function Page({ id, initial, token, me, onClose, onOpenUser }: Props) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { post, missing } = usePost(loadVoice, token, id, initial && copyOf(initial));
  const isShown = useShown(true);
  return (
    <View style={[styles.page, { paddingTop: insets.top + 10 }]}>
      <View style={styles.header}>
        <BackButton onPress={onClose} size={36} iconSize={22} hitSlop={8} />
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          Voice post
        </Text>
      </View>
      {post ? (
        <ScrollView contentContainerStyle={{ paddingBottom: insets.bottom + 24 }}>
          <VoicePost
            post={post}
            token={token}
            me={me}
            onOpenUser={(person) => {
              onClose();
              onOpenUser?.(person);
            }}
            // The server may agree late, when another post is open.
            onDeleted={() => isShown.current && onClose()}
          />
        </ScrollView>
      ) : (
        <View style={styles.middle}>
          <Text style={[styles.line, { color: theme.text2 }]}>{missing ? MISSING[missing] : 'Loading…'}</Text>
        </View>
      )}
    </View>
  );
}

async function loadVoice(token: string, id: string): Promise<PostView> {
  const reply = await social.postGet(token, id);
  return toPostView('post' in reply ? (reply.post as VoicePostRecord) : reply);
}

/** A copy shared in a chat knows no counts. */
function copyOf(shared: SharedVoicePost): PostView | undefined {
  if (!shared.author) return undefined;
  const nothing = { likes: 0, comments: 0, shares: 0, views: 0, reposts: 0 };
  const unmarked = { liked: false, following: false, saved: false, reposted: false, blurred: false };
  const unspoken = {
    auto_caption: '',
    auto_caption_lang: '',
    auto_caption_words: [],
    auto_caption_translated: '',
    auto_caption_translated_words: [],
  };
  return toPostView({
    ...nothing,
    ...unmarked,
    ...unspoken,
    topic: '',
    created_at: Date.now() / 1000,
    mine: shared.author.user_id === accountInForce.get(),
    ...shared,
  });
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingBottom: 10, paddingHorizontal: 12 },
  title: { flex: 1, fontSize: 17, fontWeight: '700' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 80 },
  line: { fontSize: 15, textAlign: 'center' },
});
