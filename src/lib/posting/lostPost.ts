import { Alert } from '#/lib/appAlert';
import * as kv from '#/platform/kv';
import { endsUnasked } from '#/platform/page';

const keyOf = (owner: string) => `kivo.posting.${owner}`;

/** Remembers for the next start whether something of this account is on its way. */
export function notePosting(owner: string | null, isPosting: boolean): void {
  if (!owner || !endsUnasked) return;
  const noted = isPosting ? kv.set(keyOf(owner), '1') : kv.remove(keyOf(owner));
  noted.catch(() => undefined);
}

/** Posts on their way end with the app, which a phone may close at any time: nobody should take them for published. */
export async function tellLostPost(owner: string, isPosting: () => boolean): Promise<void> {
  const wasPosting = await kv.get(keyOf(owner)).catch(() => null);
  if (!wasPosting || isPosting()) return;
  notePosting(owner, false);
  Alert.alert(
    "Your post didn't get through",
    "Kivo was closed while it was being sent. If you don't see it on your profile, share it again.",
  );
}
