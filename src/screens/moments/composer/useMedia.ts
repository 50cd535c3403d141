import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { clampAspect } from '#/components/canvas/momentAspect';
import { errorText } from '#/lib/errorText';
import { cutOrNull, keptLength, keptSegments, type ClipSegment } from '#/lib/moments/segments';
import { captureMomentMedia, lostMomentMedia, pickChatMedia, type MediaPick } from '#/lib/pictures/pickImage';
import { showToast } from '#/lib/toastBus';
import { onActivity } from '#/platform/appState';
import { mayStaySilent } from '#/platform/picker';
import type { VideoPlayer } from '#/platform/video';
import type { MomentLook } from '#/screens/stories/editor/editorAsset';
import { minutes, refusal } from './momentDraft';
import type { Source } from './Sources';

/** The photo or video with all that was done to it: another one starts anew. */
export interface Media extends MediaPick {
  key: number;
  look: MomentLook | null;
  clips: ClipSegment[] | null;
  silent: boolean;
}

const REFUSED_MS = 4200;
const SILENT_MS = 5000;

export function useMedia(setError: (text: string) => void) {
  const [media, setMedia] = useState<Media | null>(null);
  const [player, setPlayer] = useState<VideoPlayer | null>(null);
  const [busy, setBusy] = useState('');
  const latest = useRef(0);
  useEffect(() => () => void (latest.current += 1), []);

  function begin(pick: MediaPick, key: number) {
    const refused = refusal(pick);
    if (refused) {
      showToast(refused.text, REFUSED_MS, { title: refused.title, kind: 'warn' });
      return;
    }
    setPlayer(null);
    setMedia({ ...pick, key, look: null, clips: null, silent: false });
  }

  /** Nothing was chosen here yet, and the page is still there. */
  const isUntouched = () => latest.current === 0;

  /** What the camera or gallery has handed over since a phone ended the app. */
  async function takeLost() {
    const pick = await lostMomentMedia();
    if (pick && isUntouched()) begin(pick, -1);
  }

  async function take(source: Source) {
    // A browser may not tell that a file dialog was closed without a choice: only the newest dialog counts.
    const turn = ++latest.current;
    setError('');
    const show = (text: string) => turn === latest.current && setBusy(text);
    const showWork = () => {
      show('Processing your video…');
      // No file may come: the text goes after a while. A file that comes later still counts.
      if (mayStaySilent) setTimeout(show, SILENT_MS, '');
    };
    const stop = source === 'gallery' ? whenBack(showWork) : () => {};
    try {
      const pick = await (source === 'gallery' ? pickChatMedia() : captureMomentMedia(source === 'record'));
      if (!pick || turn !== latest.current) return;
      begin(pick, turn);
    } catch (error) {
      if (turn === latest.current) setError(errorText(error, 'Could not open that'));
    } finally {
      stop();
      setBusy('');
    }
  }

  const measures = useMeasures(media, player);
  return { media, setMedia, player, setPlayer, busy, take, takeLost, isUntouched, ...measures };
}

/** Lengths and shapes, which follow from what was done. */
function useMeasures(media: Media | null, player: VideoPlayer | null) {
  const isVideo = media?.kind === 'video';
  const played = usePlayerLength(player);
  const duration = isVideo ? (media.asset.duration ?? 0) / 1000 || played : 0;
  const clips = media?.clips;
  const { cut, kept } = useMemo(() => {
    const found = clips && duration > 0 ? cutOrNull(clips, duration) : null;
    return { cut: found, kept: found && keptSegments(clips) };
  }, [clips, duration]);
  const total = cut ? keptLength(cut) : duration;
  const { width = 0, height = 0 } = media?.asset ?? {};
  const aspect = clampAspect(width > 0 && height > 0 ? width / height : 0.8);
  const count = kept && kept.length > 1 ? ` · ${kept.length} clips` : '';
  const badge = isVideo && total > 0 ? minutes(total) + count : null;
  return { duration, cut, kept, total, aspect, badge };
}

/** Seconds; 0 until the player knows. */
function usePlayerLength(player: VideoPlayer | null): number {
  const subscribe = useMemo(
    () => (changed: () => void) => {
      const stops = [player?.on('statusChange', changed), player?.on('timeUpdate', changed)];
      return () => stops.forEach((stop) => stop?.());
    },
    [player],
  );
  return useSyncExternalStore(subscribe, () => lengthOf(player));
}

function lengthOf(player: VideoPlayer | null): number {
  try {
    return player?.duration ?? 0;
  } catch {
    // The player was released meanwhile.
    return 0;
  }
}

/** Calls once the app has been left and is there again. */
function whenBack(back: () => void): () => void {
  let away = false;
  return onActivity((now) => {
    if (now !== 'active') away = true;
    else if (away) back();
  });
}
