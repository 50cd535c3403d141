import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { useIsAdmin } from '#/lib/adminSession';
import { authorOf } from '#/lib/posts/authors';
import { AdminSheetRow } from '../../moderation/AdminSheetRow';
import { InterestRows, ReportRow } from '../card/PostSheets';
import { speedLabel, SpeedScrubber } from '#/components/voice/SpeedScrubber';
import { GlassToggle } from '#/components/glass/GlassToggle';
import type { ReelPostProps } from './ReelPost';

interface Props extends Pick<
  ReelPostProps,
  'post' | 'token' | 'tracker' | 'autoScroll' | 'onToggleAutoScroll' | 'onFeedback'
> {
  open: boolean;
  /** The caption has an English translation. */
  canTranslate: boolean;
  translated: boolean;
  speed: number;
  onSpeed: (speed: number) => void;
  onPlaylist: () => void;
  onTranslate: () => void;
  onDelete: () => void;
  onClose: () => void;
}

export function ReelMenu(props: Props) {
  const { open, post, autoScroll, canTranslate, translated, speed, onClose } = props;
  const t = useTheme();
  const isAdmin = useIsAdmin();
  const [showsSpeed, setShowsSpeed] = useState(false);
  function dismiss() {
    setShowsSpeed(false);
    onClose();
  }
  return (
    <Sheet open={open} onClose={dismiss}>
      <SheetGroup>
        <GlassToggle
          label="Auto-scroll"
          sub={
            autoScroll
              ? 'Moves to the next voice on its own when one ends'
              : 'Off: a voice replays until you swipe'
          }
          value={autoScroll}
          onChange={props.onToggleAutoScroll}
        />
      </SheetGroup>
      {!post.mine && (
        <InterestRows
          post={post}
          token={props.token}
          tracker={props.tracker}
          onFeedback={props.onFeedback}
          onClose={onClose}
        />
      )}
      <SheetGroup>
        <SheetRow icon="box" title="Add to playlist" onPress={props.onPlaylist} />
        {canTranslate && (
          <SheetRow
            icon="globe"
            title={translated ? 'Show original caption' : 'Translate caption'}
            sub={translated ? 'Back to what they said, in Hinglish' : 'See what they said, in English'}
            onPress={props.onTranslate}
          />
        )}
        {!!post.mediaId && (
          <SheetRow
            icon="gear"
            title="Playback speed"
            sub={`Currently ${speedLabel(speed)}`}
            onPress={() => setShowsSpeed(!showsSpeed)}
            right={<Icon name={showsSpeed ? 'chevron-down' : 'chevron-right'} size={18} color={t.text3} />}
          />
        )}
        {!!post.mediaId && showsSpeed && (
          <View style={styles.speed}>
            <SpeedScrubber value={speed} onChange={props.onSpeed} t={t} color={t.primary} />
          </View>
        )}
      </SheetGroup>
      <SheetGroup>
        {!post.mine && isAdmin && (
          <AdminSheetRow target={{ ...authorOf(post), kind: 'voice', id: post.id }} onBefore={onClose} />
        )}
        {post.mine ? (
          <SheetRow icon="trash" title="Delete post" danger onPress={props.onDelete} />
        ) : (
          <ReportRow post={post} onFeedback={props.onFeedback} onClose={onClose} />
        )}
      </SheetGroup>
    </Sheet>
  );
}

const styles = StyleSheet.create({ speed: { paddingLeft: 52, paddingRight: 20, paddingVertical: 10 } });
