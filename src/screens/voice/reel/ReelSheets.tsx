import { type RefObject, useState } from 'react';
import type { View } from 'react-native';
import { Confirm } from '#/components/overlay/Confirm';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';
import { CommentsScreen } from '../../comments/CommentsScreen';
import { ReportScreen } from '../../moderation/ReportScreen';
import { ShareScreen } from '../../sharing/ShareScreen';
import { AddToPlaylistSheet } from '../AddToPlaylistSheet';
import type { usePostActions } from '../usePostActions';
import { ReelMenu } from './ReelMenu';
import type { ReelPostProps } from './ReelPost';

export type ReelSheet = 'menu' | 'comments' | 'share' | 'report' | 'delete' | 'playlist';

interface Props extends ReelPostProps {
  /** The one that is open. */
  sheet: ReelSheet | null;
  /** Stays in view above comments and sharing. */
  page: RefObject<View | null>;
  actions: ReturnType<typeof usePostActions>;
  canTranslate: boolean;
  translated: boolean;
  speed: number;
  onSheet: (sheet: ReelSheet | null) => void;
  onTranslate: (translated: boolean) => void;
  onSpeed: (speed: number) => void;
  onDelete: () => void;
}

/** Everything that opens from a page. A page that is only listened to builds none of it. */
export function ReelSheets(props: Props) {
  const [wasOpen, setWasOpen] = useState(false);
  if (props.sheet && !wasOpen) setWasOpen(true);
  return wasOpen ? <Sheets {...props} /> : null;
}

function Sheets({ post, token, me, tracker, page, sheet, actions, onSheet, ...props }: Props) {
  const close = () => onSheet(null);
  const shared = { post, token, me, anchorRef: page, onClose: close };

  function tellInterest(interested: boolean) {
    tracker?.skip(post.id);
    close();
    showToast(
      interested
        ? 'Got it — more like this, starting now'
        : "Got it — fewer like this. It's hidden from your feed",
    );
    const sent = token ? social.postFeedback(token, post.id, interested).catch(() => undefined) : undefined;
    props.onFeedback(post.id, interested ? 'interested' : 'not_interested', Promise.resolve(sent));
  }
  function translate() {
    props.onTranslate(!props.translated);
    close();
    showToast(props.translated ? 'Showing the original caption' : 'Showing the English translation');
  }

  return (
    <>
      <ReelMenu
        open={sheet === 'menu'}
        post={post}
        autoScroll={props.autoScroll}
        canTranslate={props.canTranslate}
        translated={props.translated}
        speed={props.speed}
        onAutoScroll={props.onToggleAutoScroll}
        onSpeed={props.onSpeed}
        onInterest={tellInterest}
        onPlaylist={() => onSheet('playlist')}
        onTranslate={translate}
        onReport={() => onSheet('report')}
        onDelete={() => onSheet('delete')}
        onClose={close}
      />
      <Confirm
        open={sheet === 'delete'}
        title="Delete this post?"
        message="This can't be undone."
        confirmLabel="Delete"
        destructive
        onCancel={close}
        onConfirm={() => {
          close();
          props.onDelete();
        }}
      />
      <AddToPlaylistSheet open={sheet === 'playlist'} onClose={close} token={token} postId={post.id} />
      <CommentsScreen
        {...shared}
        open={sheet === 'comments'}
        onCountChange={(count) => {
          if (count > actions.comments) tracker?.act(post.id, 'comment');
          actions.setComments(count);
        }}
        onOpenProfile={(username) => {
          close();
          props.onOpenUser(username);
        }}
      />
      <ShareScreen
        {...shared}
        open={sheet === 'share'}
        onShared={(count) => {
          if (count > 0) tracker?.act(post.id, 'share_external');
          actions.addShares(count);
        }}
      />
      <ReportScreen
        open={sheet === 'report'}
        postId={post.id}
        token={token}
        onClose={close}
        onReported={() => props.onFeedback(post.id, 'report', Promise.resolve())}
      />
    </>
  );
}
