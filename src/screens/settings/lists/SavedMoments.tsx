import { useState } from 'react';
import { FlatList } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import type { MomentPost } from '#/contract/moments';
import type { Person } from '#/lib/person';
import { askPosts } from '#/lib/posts/marks';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { MomentsFeedPage } from '#/screens/moments/MomentsFeedPage';
import { MomentRow, momentRows } from '#/screens/profiles/MomentRow';
import { social } from '#/social';
import { usePages } from './useList';

interface Props {
  open: boolean;
  token: string;
  me: string;
  onOpenUser: (person: Person) => void;
  onBack: () => void;
}

export function SavedMoments({ open, token, me, onOpenUser, onBack }: Props) {
  const { list, more } = usePages(open, token, async (session, before) => {
    const { posts, next_before } = await askPosts(() => social.savedVisualPosts(session, before));
    return { rows: posts, next: next_before ?? null };
  });
  const [start, setStart] = useState<MomentPost | null>(null);

  return (
    <>
      <Panel open={open} title="Saved Moments" onBack={onBack}>
        <FlatList
          data={momentRows(list)}
          keyExtractor={({ id }) => id}
          onEndReached={more}
          onEndReachedThreshold={0.5}
          ListEmptyComponent={
            <Empty loading={!list}>
              {list === UNREACHED
                ? COMES_LATER
                : 'No saved Moments yet. Tap the bookmark under a photo or video in Moments to keep it here.'}
            </Empty>
          }
          renderItem={({ item }) => <MomentRow row={item} onOpen={setStart} />}
        />
      </Panel>
      <MomentsFeedPage
        open={open && start !== null}
        title="Saved Moments"
        posts={list ?? []}
        startId={start?.id ?? null}
        token={token}
        me={me}
        onOpenUser={onOpenUser}
        onMore={more}
        onClose={() => setStart(null)}
      />
    </>
  );
}
