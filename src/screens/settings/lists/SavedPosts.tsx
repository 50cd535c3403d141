import { FlatList } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import { PAGE } from '#/lib/pages';
import type { Person } from '#/lib/person';
import { askPosts } from '#/lib/posts/marks';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { VoicePost } from '#/screens/voice/card/VoicePost';
import { social, toPostView } from '#/social';
import { usePages } from './useList';

interface Props {
  open: boolean;
  token: string;
  me: string;
  onOpenUser: (person: Person) => void;
  onBack: () => void;
}

export function SavedPosts({ open, token, me, onOpenUser, onBack }: Props) {
  const { list, setList, more } = usePages(open, token, async (session, before) => {
    const { posts, next_before } = await askPosts(() => social.savedPosts(session, before, PAGE));
    return { rows: posts.map(toPostView), next: next_before ?? null };
  });
  const takeOut = (id: string) => setList((held) => held?.filter((post) => post.id !== id) ?? null);
  return (
    <Panel open={open} title="Saved posts" onBack={onBack}>
      <FlatList
        data={list ?? []}
        keyboardShouldPersistTaps="handled"
        keyExtractor={({ id }) => id}
        onEndReached={more}
        onEndReachedThreshold={0.5}
        ListEmptyComponent={
          <Empty loading={!list}>
            {list === UNREACHED
              ? COMES_LATER
              : 'Nothing saved yet. Tap the bookmark on a post to save it here.'}
          </Empty>
        }
        renderItem={({ item }) => (
          <VoicePost post={item} token={token} me={me} onOpenUser={onOpenUser} onDeleted={takeOut} />
        )}
      />
    </Panel>
  );
}
