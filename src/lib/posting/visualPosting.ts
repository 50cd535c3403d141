import type { Reply } from '#/contract';
import type { MomentEdit } from '#/contract/overlays';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { social } from '#/social';
import { awaitCut } from '../moments/cuts';
import { createPosting, type PostingJob, usePosting } from './job';

/** A Moment as the composer hands it over. */
export interface VisualPostRequest {
  token: string;
  asset: PickedAsset;
  kind: 'image' | 'video';
  caption: string;
  tags: string[];
  duration_s: number;
  /** Seconds of the video before anything was cut away. */
  whole_s?: number;
  edit?: MomentEdit | null;
}

export type VisualPostJob = PostingJob<Reply<'/visual/create'>>;

/** Part of the progress bar for the files; the rest is for publishing. */
const UPLOAD_PART = 0.97;
/** Seconds that publishing takes. */
const TAIL = { image: 0.3, video: 0.9 };

const posting = createPosting<VisualPostRequest, Reply<'/visual/create'>>({
  prefix: 'vp',
  firstStage: 'preparing_post',
  laterStage: 'sharing_post',
  failure: 'Could not post. Try again.',
  async work({ asset, kind, caption, tags, duration_s, edit = null }, run) {
    const tail = TAIL[kind];
    if (!run.has(asset.uri)) run.report({ total: asset.fileSize ?? 0 });
    const { media_id } = await run.upload(asset, ({ sent, total, rate }) =>
      run.report({
        stage: 'uploading_post',
        sent,
        total,
        rate,
        progress: total > 0 ? (sent / total) * UPLOAD_PART : 0,
        etaSeconds: rate ? (total - sent) / rate + tail : null,
      }),
    );
    run.report({ stage: 'sharing_post', progress: UPLOAD_PART, etaSeconds: tail });
    const moment = {
      caption,
      media_kind: kind,
      media_ref: media_id,
      duration_s,
      tags,
      edit,
    };
    const post = await run.publish((client_id) =>
      social.createVisualPost(run.token, { ...moment, client_id }),
    );
    if (edit?.video && post.media_id === media_id) void awaitCut(run.token, post.id, media_id);
    return post;
  },
});

/** Publishes behind the app. It takes the place of a Moment that is still on its way: ask first. */
export const startVisualPost = posting.start;
export const retryVisualPost = posting.retry;
/** The same Moment with the video as it was picked: neither cut nor silenced. */
export const shareVideoWhole = () =>
  posting.retryWith(({ whole_s, ...request }) => ({
    ...request,
    duration_s: whole_s ?? request.duration_s,
    edit: request.edit && { ...request.edit, video: undefined },
  }));
/** The server can't cut the video, and says what would go. */
export const isWholeWanted = (error: string) => /share it whole/i.test(error);
export const clearVisualPost = posting.clear;
export const discardVisualPost = posting.discard;
export const getVisualPosting = posting.get;
export const onVisualPosting = posting.subscribe;
export const useVisualPosting = (): VisualPostJob | null => usePosting(posting);
