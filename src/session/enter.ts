import { accountInForce, tokenInForce } from '#/lib/accountInForce';
import { resetFollowing } from '#/lib/followStore';
import { clearMyFace } from '#/lib/myFace';
import { leadElsewhere } from '#/lib/overlayCount';
import { resetMarks } from '#/lib/posts/marks';
import { resetRestriction } from '#/lib/restriction';
import type { Session } from '#/sessionStore';

/**
 * Called right before a session, or none, is put in force. What some stores hold for the life of the app
 * belongs to one account, and the new shell reads it with its first drawing: an effect would come too late.
 */
export function enterSession(session: Session | null): void {
  const userId = session?.user.user_id ?? null;
  const otherUser = userId !== accountInForce.get();
  // Whoever comes back to the account before finds there what they were writing.
  if (otherUser) leadElsewhere();
  tokenInForce.set(session?.token ?? null);
  if (!otherUser) return;
  resetRestriction();
  resetFollowing();
  resetMarks();
  clearMyFace();
  accountInForce.set(userId);
}
