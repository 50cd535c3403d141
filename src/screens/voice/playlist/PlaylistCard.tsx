import { useCallback, useMemo } from 'react';
import { memo } from '#/lib/memo';
import { showToast } from '#/lib/toastBus';
import type { PlayThrough } from './usePlayThrough';
import { VoicePost, type ExtraMenuItem, type VoicePostHandle, type VoicePostProps } from '../card/VoicePost';
import type { PlaylistPage } from './playlistPage';
import type { PlaylistPost } from './posts';

interface Props extends Pick<VoicePostProps, 'token' | 'me' | 'onOpenUser'> {
  post: PlaylistPost;
  page: PlaylistPage;
  through: PlayThrough;
  /** The post that is played again and again. */
  replayed: boolean;
}

/** A voice post with what a playlist adds to its menu. */
export const PlaylistCard = memo(function PlaylistCard({ post, page, through, replayed, ...rest }: Props) {
  const { id, pinnedInPlaylist } = post;
  const card = useCallback((handle: VoicePostHandle | null) => through.setCard(id, handle), [through, id]);
  const finished = useCallback(() => through.ended(id), [through, id]);
  const menu = useMemo(
    (): ExtraMenuItem[] => [
      [
        'play',
        'Play next',
        "Right after the one that's playing now",
        () => {
          through.playNext(id);
          showToast('Will play next');
        },
        false,
      ],
      [
        'pin',
        pinnedInPlaylist ? 'Unpin from this playlist' : 'Pin to the top of this playlist',
        null,
        () => void page.togglePostPin(id),
        pinnedInPlaylist,
      ],
      [
        'undo',
        replayed ? 'Stop replaying' : 'Keep replaying',
        replayed ? null : 'Loop just this one instead of moving on',
        () => showToast(through.toggleReplay(id) ? 'Keeps replaying this one' : 'Stopped replaying'),
        replayed,
      ],
      ['trash', 'Remove from this playlist', null, () => void page.removePost(id), false],
    ],
    [through, page, id, pinnedInPlaylist, replayed],
  );
  return (
    <VoicePost
      {...rest}
      ref={card}
      post={post}
      onDeleted={page.dropPost}
      onFinish={finished}
      extraMenuItems={menu}
    />
  );
});
