import { useEffect, useEffectEvent, useState } from 'react';
import { useOutOfSight } from '#/components/page/inSight';
import type { VoiceLayer } from '#/contract/overlays';
import type { LayerEditor } from '#/lib/stories/layerEditor';
import { useStore } from '#/lib/store';
import { stopActivePlayback } from '#/lib/voice/audio';
import { createClip } from '#/lib/voice/clip';
import { isRecording, type TakeEngine, type TakeRules } from '#/lib/voice/take';
import { useTake } from '#/lib/voice/useTake';
import { useOwned } from '#/platform/useOwned';

/** Every voice on a story is kept, however short; its length is the whole seconds that were seen. */
export const STORY_TAKE: TakeRules = { shortest: 0, count: Math.floor };

export interface Voice {
  uri: string;
  durationMs: number;
}

/** Ends the recording and answers its file; null when there was nothing yet, or it failed, which the engine says. */
export async function takeVoice(engine: TakeEngine): Promise<Voice | null> {
  const outgoing = engine.handOver();
  if (!outgoing) return null;
  try {
    const { uri } = await outgoing.file;
    return { uri, durationMs: outgoing.seconds * 1000 };
  } catch (error) {
    engine.say((error instanceof Error && error.message) || 'Recording failed');
    return null;
  }
}

/** Recording voices onto the canvas, and hearing those that lie there. */
export function useVoiceNotes(editor: LayerEditor) {
  const engine = useTake(STORY_TAKE);
  const recording = useStore(engine.state, isRecording);
  const message = useStore(engine.state, (now) => now.message);
  const preview = useOwned(createClip);
  const sounds = useStore(preview.state, (now) => now.playing);
  const [heard, setHeard] = useState<string | null>(null);
  async function stop() {
    const voice = await takeVoice(engine);
    if (voice) editor.add({ type: 'voice', ...voice, x: 0.5, y: 0.62, scale: 1, rotate: 0 });
  }
  // Nothing sounds or listens beneath another page, and what was said is kept.
  useOutOfSight(() => {
    void preview.stop();
    if (engine.state.get().phase === 'recording') void stop();
  });
  // It ended by itself: the microphone was unplugged, or something else needed it.
  const hasEnded = useStore(engine.state, ({ phase }) => phase === 'take');
  const keep = useEffectEvent(() => void stop());
  useEffect(() => {
    if (hasEnded) keep();
  }, [hasEnded]);

  return {
    engine,
    recording,
    message,
    playing: sounds ? heard : null,
    start() {
      editor.select(null);
      stopActivePlayback();
      void engine.start();
    },
    stop,
    toggle({ id, uri, media_id, durationMs, duration_s }: VoiceLayer & { id: string }) {
      const stops = sounds && heard === id;
      void preview.stop();
      if (stops) return;
      preview.load({ uri, mediaId: media_id, seconds: duration_s || (durationMs ?? 0) / 1000 });
      setHeard(id);
      void preview.start();
    },
    hush: () => void preview.stop(),
  };
}
