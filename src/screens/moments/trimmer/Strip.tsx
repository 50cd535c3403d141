/*
 * Draws the video as a row of pictures and lets a finger move the playhead or the ends of the
 * chosen clip. Touches become seconds through one scale, and the trimmer gets them: `grab` first,
 * then `seek` or `drag`, and `release` at the end. The views read the trimmer's stores again to
 * place themselves. The whole row lies dimmed at the bottom with the clips bright above it, so
 * what is cut away stays visible but dark. An end being moved lives in `dragged` until `drop`
 * writes it into the clips.
 */
import { useRef } from 'react';
import { StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { memo } from '#/lib/memo';
import { useStore } from '#/lib/store';
import { steppable } from '#/platform/keys';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import { PictureView, type LoadedPicture } from '#/platform/picture';
import { SILENT, tenths, type Clip, type End, type Trimmer } from './trimmer';

interface Props {
  trimmer: Trimmer;
  width: number;
  frames: readonly LoadedPicture[];
}

const HEIGHT = 60;
const HANDLE_W = 18;
const TAG_W = 58;
const LINE_W = 3;
const ACCENT = '#ff7a4d';
/**
 * Seconds for one step made without dragging, for the playhead and the handles alike.
 */
const KEY_STEP_S = 0.1;

/** The video's pictures with its clips, their ends and the playhead. */
export function Strip({ trimmer, width, frames }: Props) {
  const { clips, index } = useStore(trimmer.state);
  const left = useRef(0);
  // Points per second. A width of 360 for 10 seconds gives 36, so a finger 90 from the left edge
  // means 2.5 seconds.
  const scale = width / trimmer.length;
  const timeAt = ({ nativeEvent }: GestureResponderEvent) =>
    Math.max(0, Math.min(width, nativeEvent.pageX - left.current)) / scale;

  // `pick` chooses the clip under the playhead, then `release` brings the player exactly there. A
  // touch that is taken away goes straight to `release` and leaves the choice alone.
  function drop() {
    trimmer.pick();
    trimmer.release();
  }
  // The 90 of height hold the time tag (0 to 22), the pictures (26 to 86) and the playhead's line
  // (22 to 90). The handles are siblings of the strip because its hidden overflow would cut off
  // their touch area.
  return (
    <View style={{ width, height: HEIGHT + 30 }}>
      <View
        accessible
        accessibilityRole="adjustable"
        accessibilityLabel="Playhead"
        {...steppable((by) => {
          trimmer.grab();
          // Forced, because the trimmer spaces out ordinary seeks and quick steps would not all
          // reach the player.
          trimmer.seek(trimmer.position.get() + by * KEY_STEP_S, true);
          drop();
        })}
        onStartShouldSetResponder={() => true}
        onMoveShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        onResponderGrant={(event) => {
          // Works because the pictures and clips inside take no touches, so `locationX` counts
          // from the strip. `timeAt` needs it before the first seek.
          left.current = event.nativeEvent.pageX - event.nativeEvent.locationX;
          trimmer.grab();
          trimmer.seek(timeAt(event));
        }}
        onResponderMove={(event) => trimmer.seek(timeAt(event))}
        onResponderRelease={drop}
        onResponderTerminate={trimmer.release}
        style={[styles.strip, OWN_TOUCHES]}
      >
        <View style={[styles.under, styles.still]}>
          <Pictures frames={frames} width={width} />
        </View>
        {clips.map((clip, at) => (
          <ClipView
            key={clip.id}
            clip={clip}
            chosen={at === index}
            trimmer={trimmer}
            frames={frames}
            width={width}
          />
        ))}
      </View>
      <Handle end="a" trimmer={trimmer} scale={scale} />
      <Handle end="b" trimmer={trimmer} scale={scale} />
      <Playhead trimmer={trimmer} width={width} />
    </View>
  );
}

interface ClipProps extends Props {
  clip: Clip;
  chosen: boolean;
}

const ClipView = memo(function ClipView({ clip, chosen, trimmer, frames, width }: ClipProps) {
  // Follows the held copy while this clip's end is dragged; for the other clips the selector keeps
  // giving back their own `clip`.
  const { a, b, vol, speed } = useStore(trimmer.dragged, (held) => (held?.id === clip.id ? held : clip));
  const scale = width / trimmer.length;
  // Also true for a quieter or muted clip: whatever differs from 1 gets the badge. The same goes
  // for `isFaster` and slower clips.
  const isLouder = Math.abs(vol - 1) > SILENT;
  const isFaster = Math.abs(speed - 1) > SILENT;
  // The inner row is moved back by the clip's own offset, so its pictures lie exactly over the
  // dimmed ones. At 36 points per second, a clip from second 2 stands at 72 and its row at -72.
  return (
    <View style={[styles.clip, styles.still, { left: a * scale, width: Math.max(0, b - a) * scale }]}>
      <View style={[styles.pictures, { left: -a * scale }]}>
        <Pictures frames={frames} width={width} />
      </View>
      {(isLouder || isFaster) && (
        <View style={styles.badge}>
          {isLouder && <Icon name={vol <= SILENT ? 'volume-off' : 'volume'} size={11} color="#ffffff" />}
          {isFaster && <Text style={styles.badgeText}>{speed}×</Text>}
        </View>
      )}
      <View style={[StyleSheet.absoluteFill, styles.edge, chosen && styles.chosen]} />
    </View>
  );
});

const Pictures = memo(function Pictures({ frames, width }: Pick<Props, 'frames' | 'width'>) {
  return (
    <View style={{ flexDirection: 'row', width, height: HEIGHT }}>
      {frames.map((frame, at) => (
        <PictureView key={at} source={frame} style={{ width: width / frames.length, height: HEIGHT }} />
      ))}
    </View>
  );
});

/** Moves one end of the chosen clip. */
function Handle({ end, trimmer, scale }: { end: End; trimmer: Trimmer; scale: number }) {
  const chosen = useStore(trimmer.state, ({ clips, index }) => clips[index]);
  const held = useStore(trimmer.dragged);
  const from = useRef({ pageX: 0, time: 0 });
  // Stays below the hooks, which have to run in the same order in each render.
  if (!chosen) return null;
  const time = (held ?? chosen)[end];
  const isStart = end === 'a';

  // `drop` writes the new end into the clip before `release` lets the player go on.
  function letGo() {
    trimmer.drop();
    trimmer.release();
  }
  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={isStart ? 'Start of the clip' : 'End of the clip'}
      aria-valuemin={0}
      aria-valuemax={Math.round(trimmer.length * 10)}
      aria-valuenow={Math.round(time * 10)}
      aria-valuetext={tenths(time)}
      {...steppable((by) => {
        // Saved before `drag` and `drop` change anything, so that undo brings the old end back.
        trimmer.remember();
        trimmer.grab();
        trimmer.drag(end, time + by * KEY_STEP_S);
        letGo();
      })}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={({ nativeEvent }) => {
        // The end moves by the finger's distance from here, so it does not jump to the finger.
        // Starting at second 2, a move of 18 points at 36 per second leads to 2.5.
        from.current = { pageX: nativeEvent.pageX, time };
        trimmer.remember();
        trimmer.grab();
      }}
      onResponderMove={({ nativeEvent }) =>
        trimmer.drag(end, from.current.time + (nativeEvent.pageX - from.current.pageX) / scale)
      }
      onResponderRelease={letGo}
      onResponderTerminate={letGo}
      style={[
        styles.reach,
        OWN_TOUCHES,
        isStart
          ? { left: time * scale - OUT, paddingLeft: OUT, paddingRight: IN }
          : { left: time * scale - HANDLE_W - IN, paddingLeft: IN, paddingRight: OUT },
      ]}
    >
      <View style={[styles.handle, styles.still, isStart ? styles.start : styles.end]}>
        <View style={styles.grip} />
      </View>
    </View>
  );
}

/**
 * Reads `position` itself, so `Strip` need not follow each move of the playhead. The tag stops at
 * the edges while the line goes on: at x = 360 of 360 the tag starts at 302 rather than 331.
 */
function Playhead({ trimmer, width }: { trimmer: Trimmer; width: number }) {
  const { isDark } = useTheme();
  const time = useStore(trimmer.position);
  const x = (time / trimmer.length) * width;
  const [ground, ink] = isDark ? ['#ffffff', '#111111'] : ['#111111', '#ffffff'];
  return (
    <>
      <View style={[styles.line, styles.still, { left: x - LINE_W / 2, backgroundColor: ground }]} />
      <View
        style={[
          styles.tag,
          styles.still,
          { left: Math.max(0, Math.min(width - TAG_W, x - TAG_W / 2)), backgroundColor: ground },
        ]}
      >
        <Text style={[styles.tagText, { color: ink }]}>{tenths(time)}</Text>
      </View>
    </>
  );
}

/** How far a handle takes touches beyond its outer side, and beyond the others. */
const OUT = 14;
/**
 * Both handles are drawn inside the clip. At 36 points per second a start at second 2 covers 72 to
 * 90 and takes touches from 58 to 100.
 */
const IN = 10;
/**
 * Leaves room above the pictures for the tag. `styles` reads this and `IN` as the module loads, so
 * both must stand above it.
 */
const TOP = 26;

const styles = StyleSheet.create({
  strip: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: TOP,
    height: HEIGHT,
    borderRadius: 10,
    overflow: 'hidden',
  },
  still: { pointerEvents: 'none' },
  under: { ...StyleSheet.absoluteFill, opacity: 0.32, backgroundColor: '#55555a' },
  clip: {
    position: 'absolute',
    top: 0,
    height: HEIGHT,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: '#55555a',
  },
  pictures: { position: 'absolute', top: 0 },
  edge: { borderRadius: 8, borderWidth: 1, borderColor: 'rgba(255,255,255,0.5)' },
  chosen: { borderWidth: 3, borderColor: ACCENT },
  badge: {
    position: 'absolute',
    left: 22,
    bottom: 5,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    paddingHorizontal: 5,
    height: 16,
    borderRadius: 8,
    backgroundColor: 'rgba(0,0,0,0.65)',
  },
  badgeText: { color: '#ffffff', fontSize: 10, fontWeight: '700' },
  reach: { position: 'absolute', top: TOP - IN, paddingVertical: IN },
  handle: {
    width: HANDLE_W,
    height: HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: ACCENT,
  },
  start: { borderTopLeftRadius: 8, borderBottomLeftRadius: 8 },
  end: { borderTopRightRadius: 8, borderBottomRightRadius: 8 },
  grip: { width: 3, height: 20, borderRadius: 1.5, backgroundColor: '#ffffff' },
  line: { position: 'absolute', top: TOP - 4, width: LINE_W, height: 68, borderRadius: 1.5 },
  tag: {
    position: 'absolute',
    top: 0,
    width: TAG_W,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
  },
  tagText: { fontSize: 12, fontWeight: '700', fontVariant: ['tabular-nums'] },
});
