import { useState, type RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { useIsAdmin } from '#/lib/adminSession';
import { isLedAway } from '#/lib/overlayCount';
import { authorOf } from '#/lib/posts/authors';
import { AnalyticsScreen } from '../../analytics/AnalyticsScreen';
import { AdminSheetRow } from '../../moderation/AdminSheetRow';
import { InterestRows, PostSheets, ReportRow, type PostSheet } from './PostSheets';
import { speedLabel, SpeedScrubber } from '#/components/voice/SpeedScrubber';
import type { usePostActions } from './usePostActions';
import type { VoicePostProps } from './VoicePost';

export type CardSheet = PostSheet | 'analytics';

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
  const { post, sheet, onSheet } = props;
  const close = () => onSheet(null);
  // Whoever keeps the post has its menu again, unless they are led to another page.
  const keep = () => onSheet(isLedAway() ? null : 'menu');
  return (
    <>
      <Menu {...props} />
      <PostSheets {...props} onClose={close} onKeep={keep} />
      {post.mine && (
        <AnalyticsScreen
          post={sheet === 'analytics' ? post : null}
          kind="voice"
          token={props.token ?? ''}
          onClose={close}
        />
      )}
    </>
  );
}

function Menu({ post, sheet, onSheet, actions, speed, onSpeed, ...props }: Props) {
  const theme = useTheme();
  const isAdmin = useIsAdmin();
  const [speedOpen, setSpeedOpen] = useState(false);
  const { mine } = post;
  const close = () => onSheet(null);

  return (
    <Sheet
      open={sheet === 'menu' || sheet === 'delete'}
      onClose={() => {
        setSpeedOpen(false);
        close();
      }}
    >
      {!mine && (
        <InterestRows
          post={post}
          token={props.token}
          tracker={props.tracker}
          onFeedback={props.onFeedback}
          onClose={close}
        />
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
          <AdminSheetRow target={{ ...authorOf(post), kind: 'voice', id: post.id }} onBefore={close} />
        )}
        <ReportRow post={post} onFeedback={props.onFeedback} onClose={close} />
        {mine && <SheetRow icon="trash" title="Delete post" danger onPress={() => onSheet('delete')} />}
      </SheetGroup>
    </Sheet>
  );
}

const styles = StyleSheet.create({ speed: { paddingHorizontal: 18, paddingVertical: 10 } });
