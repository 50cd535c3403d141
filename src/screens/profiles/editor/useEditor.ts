import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useShown } from '#/components/useShown';
import { AuthClient } from '#/authClient';
import { SERVER_URL } from '#/config';
import type { AvatarChange, Gender, Profile, UnavailableProfile } from '#/contract/people';
import { errorText } from '#/lib/errorText';
import { onNewLook } from '#/lib/newLooks';
import { useCloseWithOthers } from '#/lib/overlayCount';
import { prefetchKivos } from '#/lib/profiles/ringBox';
import { loadSurely } from '#/lib/serverBack';
import { showToast } from '#/lib/toastBus';
import { isRecording, type Outgoing } from '#/lib/voice/take';
import { useTake } from '#/lib/voice/useTake';
import { uploadMedia } from '#/media/upload';
import type { Take } from '#/platform/recorder';
import { useWriting } from '#/lib/useWriting';
import type { Session } from '#/sessionStore';
import { written } from '#/shared/written';
import { social } from '#/social';
import { useUsername } from './useUsername';
import { LONGEST_S } from './VoiceBio';

export interface SavedProfile {
  name: string;
  username?: string;
  bio?: string;
  gender?: Gender | null;
}

interface Fields {
  name: string;
  bio: string;
  gender: Gender | null;
}

interface Rules {
  open: boolean;
  session: Session;
  onSaved: (saved: SavedProfile) => void;
  onClose: () => void;
}

/** What the rest of the app hears of a saved profile. */
const told = ({ name, bio, gender }: Profile) => ({ name, bio, gender });

/** One opening of the editor. Nothing can be saved before the profile has come: its fields would be lost. */
export function useEditor({ open, session, onSaved, onClose }: Rules) {
  const { token, user } = session;
  const [client] = useState(() => new AuthClient(SERVER_URL));
  const isUnsaved = useRef(false);
  /** Whoever closes the page while it is being saved finds all of it at the next opening, should that fail. */
  const [stays] = useState(() => () => isUnsaved.current);
  const username = useUsername(client, token, user.username, open, stays);
  const engine = useTake({ longest: LONGEST_S, shortest: 1 });
  /** The profile as the server has it. */
  const [profile, setProfile] = useState<Profile | null>(null);
  /** Only what differs from the profile: the rest may change on another phone meanwhile. */
  const [edits, setEdits, writing] = useWriting<Partial<Fields>>(open, `profile ${token}`, {}, stays);
  const [avatar, setAvatar] = useWriting<AvatarChange | null>(open, `picture ${token}`, null, stays);
  const [saving, setSaving] = useState(false);
  const [error, setError] = useState('');
  /** How often the user has asked to load the profile again. */
  const [tries, setTries] = useState(0);
  const isOpen = useShown(open);
  /** What had been recorded when the user was led elsewhere, until the next opening has it. */
  const [voice, setVoice] = useWriting<Outgoing | null>(open, `voice bio ${token}`, null, stays);
  useCloseWithOthers(open, () => {
    if (!saving) setVoice(engine.handOver());
  });
  const takeUp = useEffectEvent(() => {
    const isHere = () => setVoice(null);
    if (voice) void engine.putBack(voice).then(isHere, isHere);
  });
  const leave = useEffectEvent(() => {
    const { phase } = engine.state.get();
    // What is being saved is still needed.
    if (saving && (phase === 'stopping' || phase === 'take')) void engine.preview.stop();
    else engine.discard();
  });
  // The closed editor stays until it opens again, but it records nothing more.
  useEffect(() => {
    if (open) takeUp();
    else leave();
  }, [engine, open]);

  function begin(reply: Profile | UnavailableProfile) {
    if (reply.unavailable) throw new Error();
    setError('');
    setProfile(reply);
    const { username: name } = reply;
    if (name === user.username) return;
    // The username was changed on another phone, or here by a call whose answer was lost.
    username.setSaved(name);
    onSaved({ ...told(reply), username: name });
  }
  const take = useEffectEvent(begin);
  useEffect(() => {
    if (!open) return undefined;
    prefetchKivos(token);
    return loadSurely(
      () => social.profile(token),
      (reply) => take(reply),
      (failure) => setError(errorText(failure, 'Could not load your profile.')),
    );
  }, [open, token, tries]);

  useEffect(
    () =>
      onNewLook((person) => {
        if (person.user_id === user.user_id) setProfile((held) => held && { ...held, ...person });
      }),
    [user.user_id],
  );

  const fields = { ...fieldsOf(profile), ...edits };

  async function during(work: () => Promise<void>, failed: string) {
    setError('');
    setSaving(true);
    try {
      await work();
    } catch (failure) {
      setError(errorText(failure, failed));
      if (!isOpen.current) {
        showToast("Couldn't save your profile");
        const kept = engine.handOver();
        if (kept) setVoice(kept);
      }
    }
    if (!isOpen.current) engine.discard();
    isUnsaved.current = false;
    setSaving(false);
  }

  async function changeUsername(saved: Profile): Promise<string> {
    if (!username.isNew) return username.saved;
    if (!username.isFree) throw new Error('Pick an available username first');
    const reply = await client.usernameChange(token, username.name);
    username.setSaved(reply.username);
    // The app hears of it at once: what follows may fail, and the old name is nobody's now.
    onSaved({ ...told(saved), username: reply.username });
    return reply.username;
  }

  const save = () =>
    during(async () => {
      if (!profile) return;
      isUnsaved.current = true;
      // The server refuses an empty name, too, but only after the username has used up a change.
      if (written(fields.name) === '') throw new Error('Your name is missing');
      // A recording that is still running belongs to what is saved.
      if (isRecording(engine.state.get())) {
        await engine.stop();
        const now = engine.state.get();
        if (isRecording(now) || now.message) return;
      }
      const { take, seconds } = engine.state.get();
      const begin = async (file?: Take) => {
        const name = await changeUsername(profile);
        const media = file && (await uploadMedia(token, { ...file, type: 'audio' }));
        return { name, intro: media && { intro_ref: media.media_id, intro_dur: seconds } };
      };
      // The next opening may drop the recording meanwhile: its file stays until it is sent.
      const { name, intro } = await (take ? engine.send(begin) : begin());
      const changes = { ...edits, ...(edits.name && { name: edits.name.trim() }), ...intro, ...avatar };
      const saved = await social.updateProfile(token, changes);
      // The next opening may say more by now.
      if (writing.get() === edits) writing.drop();
      isUnsaved.current = false;
      onSaved({ ...told(saved), username: name });
      setProfile(saved);
      setAvatar((now) => (now === avatar ? null : now));
      if (take) engine.discard();
      if (isOpen.current) onClose();
    }, 'Could not save that.');

  const removeIntro = () =>
    during(async () => {
      const saved = await social.updateProfile(token, { remove_intro: true });
      setProfile(saved);
      onSaved(told(saved));
    }, 'Could not remove that.');

  return {
    profile,
    fields,
    edit: (changes: Partial<Fields>) =>
      setEdits((held) => withoutSame({ ...held, ...changes }, fieldsOf(profile))),
    username,
    engine,
    /** The picture as it will be. */
    picture: pictureAfter(profile, avatar),
    setAvatar,
    saving,
    error,
    loadAgain() {
      setError('');
      setTries(tries + 1);
    },
    save,
    removeIntro,
  };
}

function fieldsOf(profile: Profile | null): Fields {
  return { name: profile?.name ?? '', bio: profile?.bio ?? '', gender: profile?.gender ?? null };
}

function withoutSame(edits: Partial<Fields>, saved: Fields): Partial<Fields> {
  const changed = Object.entries(edits).filter(([field, value]) => value !== saved[field as keyof Fields]);
  return Object.fromEntries(changed);
}

function pictureAfter(profile: Profile | null, change: AvatarChange | null) {
  if (change && 'remove_avatar' in change) return { avatar_kind: null, avatar_ref: null };
  return change ?? { avatar_kind: profile?.avatar_kind ?? null, avatar_ref: profile?.avatar_ref ?? null };
}
