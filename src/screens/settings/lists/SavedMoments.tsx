import { useRef, useState } from 'react';
import { FlatList } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import type { Cursor } from '#/contract';
import type { MomentPost } from '#/contract/moments';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { MomentsFeedPage } from '#/screens/moments/MomentsFeedPage';
import { MomentRow, momentRows } from '#/screens/profiles/MomentRow';
import { social } from '#/social';
import { useList } from './useList';

interface Props {
  open: boolean;
  token: string;
  me: string;
  onOpenUser: (username: string) => void;
  onBack: () => void;
}

export function SavedMoments({ open, token, me, onOpenUser, onBack }: Props) {
  /** Empty while a page loads, after one that failed, and at the end. */
  const cursor = useRef<Cursor | null>(null);
  const { list, setList } = useList(open, token, async (session) => {
    cursor.current = null;
    const { posts, next_before } = await social.savedVisualPosts(session);
    cursor.current = next_before ?? null;
    return posts ?? [];
  });
  const [start, setStart] = useState<MomentPost | null>(null);

  async function more() {
    const before = cursor.current;
    if (before === null) return;
    cursor.current = null;
    const reply = await social.savedVisualPosts(token, before).catch(() => null);
    if (!reply) return;
    setList((held) => {
      const known = new Set(held?.map(({ id }) => id));
      return [...(held ?? []), ...(reply.posts ?? []).filter(({ id }) => !known.has(id))];
    });
    cursor.current = reply.next_before ?? null;
  }

  return (
    <>
      <Panel open={open} title="Saved Moments" onBack={onBack}>
        <FlatList
          data={momentRows(list)}
          keyExtractor={({ id }) => id}
          onEndReached={() => void more()}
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
        onMore={() => void more()}
        onClose={() => setStart(null)}
      />
    </>
  );
}
