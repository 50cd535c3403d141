import { useEffect, type RefObject } from 'react';
import type { View } from 'react-native';
import type { PostView } from '#/api/postView';
import { Confirm } from '#/components/overlay/Confirm';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { insist } from '#/lib/insist';
import type { Person } from '#/lib/person';
import { authorOf } from '#/lib/posts/authors';
import { noteOpenOnPost } from '#/lib/posts/openOnPost';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';
import { CommentsScreen } from '../../comments/CommentsScreen';
import { openReport } from '../../moderation/report/openReport';
import { ShareScreen } from '../../sharing/ShareScreen';
import { AddToPlaylistSheet } from '../playlist/AddToPlaylistSheet';
import type { FeedbackKind, FeedTracker } from '#/lib/posts/feedTracker';
import type { usePostActions } from './usePostActions';

export type PostSheet = 'menu' | 'comments' | 'share' | 'delete' | 'playlist';

interface FeedbackProps {
  post: PostView;
  token: string | null | undefined;
  tracker?: FeedTracker | null;
  /** The list decides whether the post stays. */
  onFeedback?: (id: string, kind: FeedbackKind, sent: Promise<unknown>) => void;
  onClose: () => void;
}

interface Props extends FeedbackProps {
  /** The one that is open. */
  sheet: string | null;
  /** The signed-in person's username. */
  me: string | null | undefined;
  /** The post's card or page; it stays in view above comments and sharing. */
  anchor: RefObject<View | null>;
  actions: ReturnType<typeof usePostActions>;
  onOpenUser: (person: Person) => void;
  onKeep: () => void;
  onDelete: () => void;
}

/** What opens from a voice post in a list and in the reel alike; each has a menu of its own. */
export function PostSheets({ post, tracker, sheet, anchor, actions, onClose, ...props }: Props) {
  const token = props.token ?? '';
  const shared = { post, token, me: props.me ?? '', anchorRef: anchor, onClose };
  useEffect(() => (sheet ? noteOpenOnPost() : undefined), [sheet]);
  return (
    <>
      <CommentsScreen
        {...shared}
        open={sheet === 'comments'}
        onCountChange={(count) => {
          if (count > actions.comments) tracker?.act(post.id, 'comment');
          actions.setComments(count);
        }}
        onOpenProfile={(person) => {
          onClose();
          props.onOpenUser(person);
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
      <AddToPlaylistSheet open={sheet === 'playlist'} onClose={onClose} token={token} postId={post.id} />
      <Confirm
        open={sheet === 'delete'}
        title="Delete this post?"
        message="This can't be undone."
        confirmLabel="Delete"
        destructive
        onCancel={props.onKeep}
        onConfirm={() => {
          onClose();
          props.onDelete();
        }}
      />
    </>
  );
}

/** Rows of a menu that ask for more or fewer posts like this one. */
export function InterestRows({ post, token, tracker, onFeedback, onClose }: FeedbackProps) {
  function tell(interested: boolean) {
    tracker?.skip(post.id);
    onClose();
    showToast(
      interested
        ? 'Got it — more like this, starting now'
        : "Got it — fewer like this. It's hidden from your feed",
    );
    const send = async () => token && social.postFeedback(token, post.id, interested);
    const sent = insist(send).catch(() => undefined);
    onFeedback?.(post.id, interested ? 'interested' : 'not_interested', sent);
  }
  return (
    <SheetGroup>
      <SheetRow
        icon="smile"
        title="Interested"
        sub="Show me more voices like this"
        onPress={() => tell(true)}
      />
      <SheetRow
        icon="frown"
        title="Not interested"
        sub="Show me fewer like this"
        onPress={() => tell(false)}
      />
    </SheetGroup>
  );
}

export function ReportRow({ post, onFeedback, onClose }: Omit<FeedbackProps, 'token' | 'tracker'>) {
  function report() {
    onClose();
    openReport({
      postId: post.id,
      person: authorOf(post),
      onReported: () => onFeedback?.(post.id, 'report', Promise.resolve()),
    });
  }
  return <SheetRow icon="flag" title="Report" danger onPress={report} />;
}
