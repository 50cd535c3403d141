import { useState, type RefObject } from 'react';
import type { View } from 'react-native';
import { Confirm } from '#/components/overlay/Confirm';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import type { MomentPost } from '#/contract/moments';
import { useIsAdmin } from '#/lib/adminSession';
import { MOMENT_COMMENTS } from '#/lib/comments/adapters';
import { useMomentActions } from '#/lib/moments/momentMarks';
import type { Person } from '#/lib/person';
import { showToast } from '#/lib/toastBus';
import { AnalyticsScreen } from '../../analytics/AnalyticsScreen';
import { CommentsScreen } from '../../comments/CommentsScreen';
import { AdminSheetRow } from '../../moderation/AdminSheetRow';
import { openReport } from '../../moderation/report/openReport';
import { ShareScreen } from '../../sharing/ShareScreen';

export interface MomentSheet {
  kind: 'menu' | 'comments' | 'share' | 'analytics' | 'delete';
  post: MomentPost;
  /** Its picture, which stays in view above comments and sharing. */
  anchor?: RefObject<View | null>;
  /** Deletes the Moment, once the user has agreed. */
  erase: () => void;
}

interface Props {
  /** What is open, of one Moment at a time. */
  sheet: MomentSheet | null;
  onSheet: (sheet: MomentSheet | null) => void;
  /** The feed, a list of Moments, or a page with a single one. */
  place: 'feed' | 'list' | 'single';
  token: string;
  /** The reader's username. */
  me: string;
  onOpenUser: (person: Person) => void;
  onFeedback?: (post: MomentPost, interested: boolean) => void;
  onReported?: (id: string) => void;
}

const ANCHOR_PAD = 56;
const SAVED = 'Saved — find it in Settings › Saved Moments';

/** Shows the mark at once, and in the feed says where saved Moments are found. */
export function toggleSaved(actions: ReturnType<typeof useMomentActions>, place: Props['place']): void {
  const { saved } = actions;
  if (!saved && place === 'feed') showToast(SAVED, 2_200);
  actions.save(!saved);
}

/** Everything that opens from a Moment, built when the first is opened. */
export function MomentSheets(props: Props) {
  const [last, setLast] = useState(props.sheet);
  if (props.sheet && props.sheet !== last) setLast(props.sheet);
  return last && <Sheets key={last.post.id} {...props} last={last} />;
}

function Sheets({ sheet, last, ...props }: Props & { last: MomentSheet }) {
  const { onSheet, place, token, me } = props;
  const { post, anchor, erase } = last;
  const actions = useMomentActions(post, token);
  const isOpen = (kind: MomentSheet['kind']) => sheet?.kind === kind;
  const close = () => onSheet(null);
  const shared = { token, me, anchorRef: anchor, anchorPad: ANCHOR_PAD, onClose: close };
  return (
    <>
      <Menu {...props} open={isOpen('menu')} last={last} actions={actions} />
      <Confirm
        open={isOpen('delete')}
        title={place === 'feed' ? 'Delete this post?' : 'Delete this Moment?'}
        message="This can't be undone."
        confirmLabel="Delete"
        destructive
        onConfirm={() => {
          close();
          erase();
        }}
        onCancel={close}
      />
      <CommentsScreen
        {...shared}
        open={isOpen('comments')}
        post={{ id: post.id, handle: post.author.username }}
        api={MOMENT_COMMENTS}
        onCountChange={actions.setComments}
        onOpenProfile={(person) => {
          close();
          props.onOpenUser(person);
        }}
      />
      <ShareScreen
        {...shared}
        kind="moment"
        open={isOpen('share')}
        post={post}
        onShared={(people) => {
          actions.addShares(people);
          if (people > 0) showToast(people > 1 ? `Sent to ${people} people` : 'Sent', 1_800);
        }}
      />
      <AnalyticsScreen post={isOpen('analytics') ? post : null} kind="moment" token={token} onClose={close} />
    </>
  );
}

interface MenuProps extends Omit<Props, 'sheet'> {
  open: boolean;
  last: MomentSheet;
  actions: ReturnType<typeof useMomentActions>;
}

function Menu({ open, last, actions, onSheet, place, onFeedback, onReported }: MenuProps) {
  const isAdmin = useIsAdmin();
  const { post } = last;
  const { id, author, mine } = post;
  const inFeed = place === 'feed';
  const close = () => onSheet(null);
  const change = (kind: MomentSheet['kind'], anchor = last.anchor) => onSheet({ ...last, kind, anchor });

  function feedback(interested: boolean) {
    close();
    showToast(
      interested
        ? 'Got it — more like this, starting now'
        : "Got it — fewer like this. It's hidden from your feed",
      2_200,
    );
    onFeedback?.(post, interested);
  }
  function report() {
    close();
    openReport({
      postId: id,
      kind: 'moment',
      person: author,
      displayName: author.username,
      onReported: () => onReported?.(id),
    });
  }
  function save() {
    close();
    if (place === 'list' && !actions.saved) showToast('Saved', 1_500);
    toggleSaved(actions, place);
  }
  return (
    <Sheet open={open} onClose={close} title={place === 'list' ? 'Moment' : undefined}>
      {inFeed && !mine && (
        <SheetGroup>
          <SheetRow icon="smile" title="Interested" onPress={() => feedback(true)} />
          <SheetRow icon="frown" title="Not interested" onPress={() => feedback(false)} />
        </SheetGroup>
      )}
      <SheetGroup>
        {mine && <SheetRow icon="chart" title="View analytics" onPress={() => change('analytics')} />}
        {(place === 'list' || (inFeed && !mine)) && (
          <SheetRow
            icon="send"
            title={inFeed ? 'Share post' : 'Share'}
            // From a menu no card has to stay in view.
            onPress={() => onSheet({ ...last, kind: 'share', anchor: undefined })}
          />
        )}
        <SheetRow
          icon="bookmark"
          title={actions.saved ? 'Remove from saved' : 'Save'}
          filled={actions.saved}
          onPress={save}
        />
      </SheetGroup>
      <SheetGroup>
        {mine ? (
          <SheetRow
            icon="trash"
            title={inFeed ? 'Delete post' : 'Delete'}
            danger
            onPress={() => change('delete')}
          />
        ) : (
          <SheetRow icon="flag" title="Report" danger onPress={report} />
        )}
        {!mine && isAdmin && <AdminSheetRow target={{ ...author, kind: 'moment', id }} onBefore={close} />}
      </SheetGroup>
    </Sheet>
  );
}
