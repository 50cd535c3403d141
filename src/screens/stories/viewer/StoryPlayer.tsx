import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBox } from '#/components/canvas/EditedFrame';
import { OverlayLayer } from '#/components/canvas/OverlayLayer';
import { StoryFrame, StoryPage } from '#/components/canvas/StoryFrame';
import type { MentionLayer } from '#/contract/overlays';
import type { HighlightPicture, StoryItem } from '#/contract/stories';
import type { UserSummary } from '#/contract/user';
import { useNewLook } from '#/lib/newLooks';
import type { Person } from '#/lib/person';
import { useStore, type Store } from '#/lib/store';
import { framingOf } from '#/lib/stories/records';
import { tellSeen } from '#/lib/stories/seen';
import { pageOn } from '#/lib/stories/storyPage';
import { useFrameSize } from '#/platform/window';
import { BottomBar } from './BottomBar';
import { Caption, SensitiveCover, Shades, Waiting } from './covers';
import { kindOf, layersOf, lengthOf } from './playing';
import { createProgress } from './progress';
import { ProgressBars } from './ProgressBars';
import { SharedPost, type SharedPostOpen } from './SharedPost';
import { StoryHeader } from './StoryHeader';
import { StoryMedia } from './StoryMedia';
import { StorySheets, type StorySheet } from './StorySheets';
import { TapZones } from './TapZones';
import { useLikes, type LikeChanges } from './useLikes';
import { usePatience } from './usePatience';
import { useQuiet } from './useQuiet';
import { useStoryField } from './useStoryField';
import { useStoryOnShow } from './useStoryOnShow';

export interface StoryCallbacks {
  onClose: () => void;
  onAddToHighlight?: (story: StoryItem) => void;
  onDeleted?: (storyId: string) => void;
  /** The author has allowed comments or forbidden them. */
  onChanged?: () => void;
  /** Of a highlight, for its owner. */
  onEdit?: () => void;
  onRemoveItem?: (itemId: string) => void;
  onPressMention?: (layer: MentionLayer) => void;
  onOpenUser?: (person: Person) => void;
}

export interface PlayerProps extends StoryCallbacks {
  open: boolean;
  /** The viewer stands at its full size. Until then, and while it closes, nothing moves and nothing is heard. */
  arrived: boolean;
  items: StoryItem[];
  author: UserSummary | null;
  mine: boolean;
  highlight?: boolean;
  highlightCoverMediaId?: string | null;
  highlightCover?: HighlightPicture['cover'];
  token: string;
  me: string;
  /** Sensitive stories that the user has uncovered. */
  revealed: Store<ReadonlySet<string>>;
  likeChanges: LikeChanges;
}

/** Plays a list of stories, one after the other. */
export function StoryPlayer(props: PlayerProps) {
  const place = useStoryOnShow(props.items, props.highlight === true, props.onClose);
  const author = useNewLook(props.author);
  const item = place.visible[place.index];
  return item ? <OnShow {...props} author={author} place={place} item={item} /> : null;
}

export interface OnShowProps extends PlayerProps {
  place: ReturnType<typeof useStoryOnShow>;
  item: StoryItem;
}

function OnShow(props: OnShowProps) {
  const { open, arrived, item, place, token, mine, highlight = false, revealed, likeChanges } = props;
  const { next } = place;
  const frame = useFrameSize();
  const [measured, measure] = useBox();
  // Known from the first frame on: the photo alone may show what its author has covered.
  const { w, h } = measured ?? { w: frame.width, h: frame.height };
  const screen = useMemo(() => ({ w, h }), [w, h]);
  const page = useMemo(() => pageOn(screen, framingOf(item.overlays)), [screen, item.overlays]);
  const [loaded, setLoaded] = useState<ReadonlySet<string>>(new Set());
  const [sheet, setSheet] = useState<StorySheet | null>(null);
  const [shared, setShared] = useState<SharedPostOpen | null>(null);
  const field = useStoryField(open, `story ${token} ${item.id}`);
  /** The story that a finger holds. */
  const [held, setHeld] = useState<string | null>(null);
  const [commentsOff, setCommentsOff] = useState<ReadonlyMap<string, boolean>>(new Map());
  /** Nothing may keep the first picture waiting: what isn't seen at once is built when the viewer has grown. */
  const [settled, setSettled] = useState(false);
  if (arrived && !settled) setSettled(true);
  const likes = useLikes({ item, token, isFollowed: mine && !highlight && settled, ...likeChanges });

  const isUncovered = useStore(revealed, (ids) => ids.has(item.id));
  const isCovered = item.blurred && !isUncovered;
  const kind = kindOf(item);
  const isWaiting = kind !== 'audio' && !loaded.has(item.id);
  const isHeld = held === item.id;
  const isBusy = useQuiet() || !arrived || isCovered || field.hasWords;
  const rests = isBusy || isHeld || (kind === 'image' && isWaiting);
  const paused = rests || field.isAwaited;
  const isLate = usePatience(item.id, kind === 'image' && isWaiting);
  const canMove = isHeld || (!isBusy && (!rests || isLate));

  const progress = useMemo(() => ({ of: item.id, ...createProgress() }), [item.id]);
  const length = kind === 'video' ? null : lengthOf(item);
  const ended = useEffectEvent(next);
  useEffect(
    () => (paused || length === null ? undefined : progress.play(length, () => ended())),
    [progress, paused, length],
  );
  const isCounted = settled && open && !highlight && !mine && token !== '';
  useEffect(() => {
    if (isCounted) tellSeen(token, item.id);
  }, [isCounted, token, item.id]);

  const neighbours = settled && !isWaiting ? 1 : 0;
  const { still, live, caption } = layersOf(item);
  const story = { ...item, comments_off: commentsOff.get(item.id) ?? item.comments_off };
  return (
    <>
      <View style={styles.media} onLayout={measure}>
        {place.visible
          .slice(Math.max(0, place.index - neighbours), place.index + neighbours + 1)
          .map((each) => {
            // The colours behind a voice fill the screen.
            const framing = kindOf(each) === 'audio' ? null : framingOf(each.overlays);
            const isCurrent = each === item;
            const layer = isCurrent ? styles.current : kindOf(each) === 'video' && styles.ready;
            return (
              // The neighbours are drawn already, so that no black frame comes between two stories.
              <View key={each.id} style={[styles.media, layer]}>
                <StoryFrame within={screen} page={pageOn(screen, framing)} framing={framing}>
                  <StoryMedia
                    item={each}
                    isCurrent={isCurrent}
                    paused={paused}
                    loaded={loaded.has(each.id)}
                    onLoaded={(id) => setLoaded((ids) => (ids.has(id) ? ids : new Set(ids).add(id)))}
                    onProgress={progress.show}
                    onEnd={next}
                  />
                </StoryFrame>
              </View>
            );
          })}
      </View>
      {isWaiting && !isCovered && <Waiting />}
      <StoryPage key={`layers of ${item.id}`} within={screen} page={page}>
        <OverlayLayer overlays={still} box={page} onPressMention={props.onPressMention} />
      </StoryPage>
      {!!caption && <Caption>{caption}</Caption>}
      {isCovered && <SensitiveCover onReveal={() => revealed.set((ids) => new Set(ids).add(item.id))} />}
      <Shades />
      <TapZones
        active={canMove}
        held={isHeld}
        onNext={next}
        onPrevious={place.previous}
        onHold={(holds) => setHeld(holds ? item.id : null)}
      />
      {!isCovered && live.length > 0 && (
        <StoryPage key={item.id} within={screen} page={page}>
          <OverlayLayer
            overlays={live}
            box={page}
            paused={paused}
            onPressMention={props.onPressMention}
            onShareMenu={(layer) => setShared({ layer, opened: false })}
            onHold={(holds) => setHeld(holds ? item.id : null)}
          />
        </StoryPage>
      )}
      <ProgressBars count={place.visible.length} index={place.index} bar={progress.bar} />
      <StoryHeader {...props} />
      {token !== '' && <BottomBar {...props} {...{ story, likes, field, settled }} onSheet={setSheet} />}
      {token !== '' && settled && (
        <StorySheets
          {...props}
          story={story}
          sheet={open ? sheet : null}
          onSheet={setSheet}
          onCommentsOff={(id, off) => setCommentsOff((ids) => new Map(ids).set(id, off))}
        />
      )}
      {settled && <SharedPost {...props} shared={open ? shared : null} onChange={setShared} />}
    </>
  );
}

const styles = StyleSheet.create({
  media: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: '#000' },
  current: { zIndex: 1 },
  // Above the story on show, but all but invisible: a covered video draws nothing before its turn comes.
  ready: { zIndex: 2, opacity: 0.01, pointerEvents: 'none' },
});
