import type { Profile } from '#/contract/people';
import type { RingEntry, RingsState } from '#/contract/rings';
import { accountTag } from '#/lib/accountTag';
import { errorText } from '#/lib/errorText';
import { createStore, type Readable } from '#/lib/store';
import * as kv from '#/platform/kv';
import { social } from '#/social';

export interface RingBoxState {
  rings: RingsState | null;
  profile: Profile | null;
  error: string;
  /** The ring that is being put on; "off" while one is taken off. */
  busy: string | null;
  /** Unlocked since the user last looked. */
  celebrated: RingEntry | null;
}

/** One account's rings, for one opening of their page. */
export interface RingBox extends Readable<RingBoxState> {
  load(): Promise<void>;
  /** null takes it off. Fails with what the server says, and everything as it was. */
  equip(ring: string | null): Promise<boolean>;
}

interface Cached {
  tag: string;
  rings: RingsState;
  profile: Profile | null;
  at: number;
}

const FRESH_MS = 120_000;

let cached: Cached | null = null;
/** Loads that began before a change tell of the ring worn until then. */
let changes = 0;

async function fetchRings(token: string): Promise<Cached | null> {
  const before = changes;
  const [rings, profile] = await Promise.all([social.rings(token), social.profile(token).catch(() => null)]);
  if (before !== changes) return null;
  cached = { tag: accountTag(token), rings, profile: profile?.unavailable ? null : profile, at: Date.now() };
  return cached;
}

/** Loads the rings ahead, so that their page opens with them. */
export function prefetchKivos(token: string | null): void {
  if (token) fetchRings(token).catch(() => undefined);
}

export function createRingBox(
  token: string,
  userId: string | undefined,
  onWorn: (ring: string | null) => void,
): RingBox {
  const tag = accountTag(token);
  const known = cached && cached.tag === tag && Date.now() - cached.at < FRESH_MS ? cached : null;
  const state = createStore<RingBoxState>({
    rings: known?.rings ?? null,
    profile: known?.profile ?? null,
    error: '',
    busy: null,
    celebrated: null,
  });
  const set = (next: Partial<RingBoxState>) => state.set((held) => ({ ...held, ...next }));
  /** What the app knows to be worn: the open page loads again and again. */
  let told: string | null | undefined;
  function tell(equipped: string | null): void {
    told = equipped;
    onWorn(equipped);
  }
  function wear(equipped: string | null): void {
    const { rings } = state.get();
    if (rings) set({ rings: { ...rings, equipped } });
    tell(equipped);
  }

  async function load(): Promise<void> {
    set({ error: '' });
    try {
      const fresh = await fetchRings(token);
      if (!fresh) return state.get().rings ? undefined : await load();
      set({ rings: fresh.rings, profile: fresh.profile ?? state.get().profile });
      if (fresh.rings.equipped !== told) tell(fresh.rings.equipped);
      const celebrated = await newlyUnlocked(userId, fresh.rings.rings);
      if (celebrated) set({ celebrated });
    } catch (error) {
      set({ error: errorText(error, 'Could not load your kivos.') });
    }
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    load,
    async equip(ring) {
      const { rings: before, busy } = state.get();
      if (!before || busy) return false;
      changes += 1;
      set({ busy: ring ?? 'off' });
      wear(ring);
      try {
        const rings = await social.equipRing(token, ring);
        if (cached?.tag === tag) cached = { ...cached, rings, at: Date.now() };
        set({ rings });
        tell(rings.equipped);
        return true;
      } catch (error) {
        wear(before.equipped);
        throw error;
      } finally {
        changes += 1;
        set({ busy: null });
      }
    },
  };
}

/** The highest ring, when more are unlocked than were celebrated so far. */
async function newlyUnlocked(userId: string | undefined, rings: RingEntry[]): Promise<RingEntry | null> {
  const key = `rings.unlockedSeen.${userId || 'me'}`;
  const unlocked = rings.filter((ring) => ring.unlocked);
  const seen = Number(await kv.get(key).catch(() => null)) || 0;
  if (unlocked.length <= seen) return null;
  await kv.set(key, String(unlocked.length)).catch(() => undefined);
  return unlocked.at(-1) ?? null;
}
