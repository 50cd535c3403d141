import type { Nothing } from '#/contract';
import type { MediaCrop, StoryOverlay, VoiceLayer } from '#/contract/overlays';
import type { StoryItem } from '#/contract/stories';
import type { UploadAsset } from '#/media/mime';
import { dropTake } from '#/platform/recorder';
import { social } from '#/social';
import { createPosting, type PostingJob, type PostingRun, usePosting } from './job';

/** A story as its editor hands it over: files are still on the phone. */
export interface StoryEditorResult {
  /** None for a story made of voices on a coloured ground. */
  uri?: string;
  kind: StoryItem['kind'];
  mimeType?: string | null;
  type?: UploadAsset['type'];
  background: string | null;
  /** Media of a shared post. */
  refMediaId: string | null;
  media_fit: MediaCrop | null;
  overlays: StoryOverlay[] | null;
}

export interface StoryPostRequest {
  token: string;
  story: StoryEditorResult;
}

export type StoryPostJob = PostingJob<Nothing>;

export const storyPosting = createPosting<StoryPostRequest, Nothing>({
  prefix: 'story',
  firstStage: 'uploading',
  laterStage: 'uploading',
  failure: 'Could not post your story',
  sideBySide: true,
  async work({ story }, run) {
    const { kind, uri, mimeType, type, background, refMediaId, media_fit } = story;
    const layers = story.overlays ?? [];
    const upload = uploadInTurn(run, layers.filter(isNewVoice).length + (kind === 'audio' ? 0 : 1));
    const overlays: StoryOverlay[] = media_fit ? [{ type: 'crop', ...media_fit }] : [];
    for (const layer of layers)
      overlays.push(layer.type === 'voice' ? await sendVoice(layer, upload) : layer);

    const voice = overlays.find((layer) => layer.type === 'voice');
    let media = { media_id: voice?.media_id ?? refMediaId ?? '', kind };
    if (kind !== 'audio') {
      const reply = await upload({ uri: uri ?? '', type: type ?? kind, mimeType });
      media = { media_id: reply.media_id, kind: reply.kind as StoryItem['kind'] };
    }
    if (!media.media_id) throw new Error('Record a voice note first');
    return run.publish((client_id) =>
      social.createStory(run.token, { ...media, overlays, background, client_id }),
    );
  },
  arrived: {},
  /** What was recorded for it needs no more room on the phone. */
  over({ story }) {
    for (const layer of story.overlays ?? [])
      if (isNewVoice(layer)) dropTake({ uri: layer.uri, mimeType: '' });
  },
});

export const useStoryPosting = (): StoryPostJob | null => usePosting(storyPosting);

type Upload = (asset: UploadAsset) => ReturnType<PostingRun<Nothing>['upload']>;

/** One file after the other, each with the same share of the bar. */
function uploadInTurn(run: PostingRun<Nothing>, count: number): Upload {
  let there = 0;
  return async (asset) => {
    const reply = await run.upload(asset, ({ sent, total }) =>
      run.report({ progress: (there + (total > 0 ? sent / total : 0)) / count }),
    );
    there += 1;
    run.report({ progress: there / count });
    return reply;
  };
}

const isNewVoice = (layer: StoryOverlay): layer is VoiceLayer & { uri: string } =>
  layer.type === 'voice' && Boolean(layer.uri) && !layer.media_id;

async function sendVoice({ uri, durationMs, ...layer }: VoiceLayer, upload: Upload): Promise<VoiceLayer> {
  if (!uri || layer.media_id) return layer;
  const { media_id } = await upload({ uri, type: 'audio', mimeType: 'audio/mp4' });
  return { ...layer, media_id, duration_s: Math.round((durationMs ?? 0) / 1000) };
}
