import type { VoicePostRecord } from '#/contract/voice';
import { uploadMedia } from '#/media';
import { shorten } from '#/shared/cutText';
import { social } from '#/social';
import { accountInForce, tokenInForce } from '../accountInForce';
import { errorText } from '../errorText';
import { showToast } from '../toastBus';
import type { VoiceDraft } from './keptPosts';
import { newPublication, type Publication } from './publication';
import { wantsAgain } from './unsharedVoices';
import { voicePublished } from './voicePosting';

interface SharedVoice {
  owner: string;
  /** Of its author's session, as far as no newer one is in force. */
  token: string;
  publication: Publication;
  voice: VoiceDraft;
  /** Called after a failure: whether to try again. */
  asks: (reason: string) => Promise<boolean>;
}

const NAME_UNITS = 40;

/** Shares the voice, as often as its author wants it tried. `failure`: what has kept an earlier run from it. */
export async function shareVoice(
  { owner, token, publication, voice, asks }: SharedVoice,
  failure?: Error,
): Promise<VoicePostRecord> {
  const { uri, mimeType, seconds, ...text } = voice;
  for (let failed: unknown = failure; ;) {
    if (failed && !(await asks(errorText(failed)))) throw failed;
    try {
      // The last try may have failed because its session had ended.
      const newest = (accountInForce.get() === owner && tokenInForce.get()) || token;
      const { media_id } = await uploadMedia(newest, { uri, mimeType, type: 'audio' });
      const draft = { ...text, duration_s: seconds, audio_ref: media_id };
      const post = await publication.publish((client_id) =>
        social.createPost(newest, { ...draft, client_id }),
      );
      // Another account's app has nothing to do with it.
      if (failed && accountInForce.get() === owner) showToast('Voice post shared');
      return post;
    } catch (error) {
      failed = error;
    }
  }
}

/** Asks the author of a voice that an earlier run of the app has kept whether to share it again. */
export async function shareKeptVoice(owner: string, token: string, voice: VoiceDraft): Promise<void> {
  const publication = newPublication(voice);
  const asks = async (reason: string) => !publication.isOver() && wantsAgain(owner, reason, publication);
  const name = shorten(voice.caption || voice.topic, NAME_UNITS);
  const closed = new Error(`Kivo was closed while “${name}” was being sent.`);
  try {
    const { id } = await shareVoice({ owner, token, publication, voice, asks }, closed);
    const isWanted = !publication.isOver();
    publication.end();
    if (isWanted && accountInForce.get() === owner) voicePublished(owner, id);
  } catch {
    publication.giveUp();
  }
}
