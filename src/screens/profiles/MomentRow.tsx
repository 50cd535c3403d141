import { StyleSheet, Text, View } from 'react-native';
import { MomentPicture } from '#/components/canvas/MomentPicture';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { MomentPost } from '#/contract/moments';
import { fmtCount, viewsText } from '#/lib/fmtCount';
import { memo } from '#/lib/memo';
import { useFrameSize } from '#/platform/window';

export interface MomentRowItem {
  id: string;
  moments: MomentPost[];
}

const ACROSS = 3;
const GAP = 8;
/** Height over width. */
const TALL = 1.25;

/** The rows of a grid, three to a row. */
export function momentRows(posts: readonly MomentPost[] | null | undefined): MomentRowItem[] {
  const rows: MomentRowItem[] = [];
  for (let at = 0; posts && at < posts.length; at += ACROSS) {
    const moments = posts.slice(at, at + ACROSS);
    rows.push({ id: `mrow_${moments[0]?.id}`, moments });
  }
  return rows;
}

interface Props {
  row: MomentRowItem;
  onOpen: (moment: MomentPost) => void;
}

export const MomentRow = memo(function MomentRow({ row, onOpen }: Props) {
  const frame = useFrameSize();
  const width = (frame.width - (ACROSS + 1) * GAP) / ACROSS;
  return (
    <View style={styles.row}>
      {row.moments.map((moment) => (
        <Tile key={moment.id} moment={moment} width={width} onOpen={onOpen} />
      ))}
    </View>
  );
});

function Tile({ moment, width, onOpen }: { moment: MomentPost; width: number } & Pick<Props, 'onOpen'>) {
  const theme = useTheme();
  const isVideo = moment.media_kind === 'video';
  const height = TALL * width;
  return (
    <Touchable
      label={`${isVideo ? 'Video' : 'Photo'}${moment.caption ? `: ${moment.caption}` : ''}, ${viewsText(moment.views)}`}
      onPress={() => onOpen(moment)}
      style={[styles.tile, { width, height, backgroundColor: theme.card }]}
    >
      <MomentPicture moment={moment} width={width} height={height} />
      {isVideo && <Icon name="play" size={16} color="#ffffff" fill="#ffffff" style={styles.play} />}
      <View style={styles.views}>
        <Text style={styles.count}>{fmtCount(moment.views)}</Text>
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: GAP, paddingHorizontal: GAP, paddingBottom: GAP },
  tile: { borderRadius: 16, overflow: 'hidden' },
  play: { position: 'absolute', top: 6, right: 6 },
  views: {
    position: 'absolute',
    left: 6,
    bottom: 5,
    borderRadius: 9,
    paddingHorizontal: 7,
    paddingVertical: 2,
    backgroundColor: 'rgba(0,0,0,0.38)',
    pointerEvents: 'none',
  },
  count: { color: '#ffffff', fontSize: 11, fontWeight: '600' },
});
