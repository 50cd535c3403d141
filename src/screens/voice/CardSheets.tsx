import { useState, type RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Confirm } from '#/components/overlay/Confirm';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { useIsAdmin } from '#/lib/adminSession';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';
import { AnalyticsScreen } from '../analytics/AnalyticsScreen';
import { CommentsScreen } from '../comments/CommentsScreen';
import { AdminSheetRow } from '../moderation/AdminSheetRow';
import { ReportScreen } from '../moderation/ReportScreen';
import { ShareScreen } from '../sharing/ShareScreen';
import { AddToPlaylistSheet } from './AddToPlaylistSheet';
import { speedLabel, SpeedScrubber } from './SpeedScrubber';
import type { usePostActions } from './usePostActions';
import type { VoicePostProps } from './VoicePost';

export type CardSheet = 'menu' | 'comments' | 'share' | 'report' | 'delete' | 'playlist' | 'analytics';

interface Props extends VoicePostProps {
  /** The one that is open. */
  sheet: CardSheet | null;
  onSheet: (sheet: CardSheet | null) => void;
  /** The card; it stays in view above comments and sharing. */
  anchor: RefObject<View | null>;
  actions: ReturnType<typeof usePostActions>;
  speed: number;
  onSpeed: (speed: number) => void;
  onDelete: () => void;
}

/** Everything that opens from a card. A card that is only listened to builds none of it. */
export function CardSheets(props: Props) {
  const [wasOpen, setWasOpen] = useState(false);
  if (props.sheet && !wasOpen) setWasOpen(true);
  return wasOpen ? <Sheets {...props} /> : null;
}

function Sheets(props: Props) {
  const { post, sheet, onSheet, anchor, actions, tracker, onOpenUser, onFeedback, onDelete } = props;
  const token = props.token ?? '';
  const close = () => onSheet(null);
  const shared = { post, token, me: props.me ?? '', anchorRef: anchor, onClose: close };
  return (
    <>
      <Menu {...props} />
      <CommentsScreen
        {...shared}
        open={sheet === 'comments'}
        onCountChange={(count) => {
          if (count > actions.comments) tracker?.act(post.id, 'comment');
          actions.setComments(count);
        }}
        onOpenProfile={(username) => {
          close();
          onOpenUser(username);
        }}
      />
      <ShareScreen
        {...shared}
        open={sheet === 'share'}
        onShared={(people) => {
          if (people > 0) tracker?.act(post.id, 'share_external');
          actions.addShares(people);
        }}
      />
      <ReportScreen
        open={sheet === 'report'}
        postId={post.id}
        token={token}
        onClose={close}
        onReported={() => onFeedback?.(post.id, 'report', Promise.resolve())}
      />
      {post.mine && (
        <AnalyticsScreen
          post={sheet === 'analytics' ? post : null}
          kind="voice"
          token={token}
          onClose={close}
        />
      )}
      <AddToPlaylistSheet open={sheet === 'playlist'} onClose={close} token={token} postId={post.id} />
      <Confirm
        open={sheet === 'delete'}
        title="Delete this post?"
        message="This can't be undone."
        confirmLabel="Delete"
        destructive
        onCancel={() => onSheet('menu')}
        onConfirm={() => {
          close();
          onDelete();
        }}
      />
    </>
  );
}

function Menu({ post, token, sheet, onSheet, actions, speed, onSpeed, tracker, ...props }: Props) {
  const theme = useTheme();
  const isAdmin = useIsAdmin();
  const [speedOpen, setSpeedOpen] = useState(false);
  const { mine } = post;
  const close = () => onSheet(null);

  function tellInterest(interested: boolean) {
    tracker?.skip(post.id);
    close();
    showToast(
      interested
        ? 'Got it — more like this, starting now'
        : "Got it — fewer like this. It's hidden from your feed",
    );
    const sent = token ? social.postFeedback(token, post.id, interested).catch(() => undefined) : undefined;
    props.onFeedback?.(post.id, interested ? 'interested' : 'not_interested', Promise.resolve(sent));
  }

  return (
    <Sheet
      open={sheet === 'menu' || sheet === 'delete'}
      onClose={() => {
        setSpeedOpen(false);
        close();
      }}
    >
      {!mine && (
        <SheetGroup>
          <SheetRow
            icon="smile"
            title="Interested"
            sub="Show me more voices like this"
            onPress={() => tellInterest(true)}
          />
          <SheetRow
            icon="frown"
            title="Not interested"
            sub="Show me fewer like this"
            onPress={() => tellInterest(false)}
          />
        </SheetGroup>
      )}
      <SheetGroup>
        {mine && (
          <SheetRow
            icon="chart"
            title="View analytics"
            sub="Views, listening time, who listened"
            onPress={() => onSheet('analytics')}
          />
        )}
        {!mine && (
          <SheetRow
            icon="repost"
            title={actions.reposted ? 'Remove repost' : 'Repost'}
            filled={actions.reposted}
            onPress={actions.toggleRepost}
          />
        )}
        <SheetRow
          icon="bookmark"
          title={actions.saved ? 'Saved' : 'Save'}
          filled={actions.saved}
          onPress={() => {
            actions.toggleSave();
            close();
          }}
        />
        <SheetRow icon="box" title="Add to playlist" onPress={() => onSheet('playlist')} />
        {(props.extraMenuItems ?? []).map(([icon, title, sub, action, filled]) => (
          <SheetRow
            key={title}
            icon={icon}
            title={title}
            sub={sub ?? undefined}
            filled={filled}
            onPress={() => {
              action();
              close();
            }}
          />
        ))}
        {post.mediaId !== '' && (
          <SheetRow
            icon="gear"
            title="Playback speed"
            sub={`Currently ${speedLabel(speed)}`}
            onPress={() => setSpeedOpen(!speedOpen)}
            right={<Icon name={speedOpen ? 'chevron-down' : 'chevron-right'} size={18} color={theme.text2} />}
          />
        )}
        {post.mediaId !== '' && speedOpen && (
          <View style={styles.speed}>
            <SpeedScrubber value={speed} onChange={onSpeed} t={theme} />
          </View>
        )}
      </SheetGroup>
      <SheetGroup>
        {!mine && isAdmin && (
          <AdminSheetRow target={{ kind: 'voice', id: post.id, username: post.handle }} onBefore={close} />
        )}
        <SheetRow icon="flag" title="Report" danger onPress={() => onSheet('report')} />
        {mine && <SheetRow icon="trash" title="Delete post" danger onPress={() => onSheet('delete')} />}
      </SheetGroup>
    </Sheet>
  );
}

const styles = StyleSheet.create({ speed: { paddingHorizontal: 18, paddingVertical: 10 } });
