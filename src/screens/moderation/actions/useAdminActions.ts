import { useEffect, useRef, useState } from 'react';
import type { AdminUserOverview, TakedownKind } from '#/contract/admin';
import {
  closeAdminActions,
  getAdminToken,
  isAdminTargetOpen,
  type OpenAdminTarget,
} from '#/lib/adminSession';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';

const FAILED_MS = 4_000;
const NOT_REMOVED = 'Could not remove it from the app';
const NOTHING: AdminUserOverview = {
  user: { banned: false, restricted: null },
  reports_against: 0,
  note: null,
  stories: [],
  posts: [],
  moments: [],
  comments: [],
};

/** The actions of one opening of the sheet. */
export function useAdminActions(target: OpenAdminTarget) {
  const { username = '', user_id } = target;
  const person = { username, user_id };
  const token = getAdminToken() ?? '';
  const [busy, setBusy] = useState(false);
  const isBusy = useRef(false);
  /** Ids of what is being taken down: a second tap does nothing. */
  const removing = useRef(new Set<string>());
  const [error, setError] = useState('');
  const [standing, setStanding] = useState<AdminUserOverview['user'] | null>(null);
  const seen = standing ?? undefined;
  const [overview, setOverview] = useState<AdminUserOverview | null>(null);

  useEffect(() => {
    if (!username || !token) return undefined;
    let wanted = true;
    social.adminUser(token, { username, user_id }).then(
      ({ user }) => wanted && user && setStanding(user),
      () => undefined,
    );
    return () => {
      wanted = false;
    };
  }, [username, user_id, token]);

  /** Shows a failure on the sheet, or over all pages once that is closed: nobody may believe that it worked. */
  function tell(failure: unknown, otherwise: string, later: string) {
    if (isAdminTargetOpen(target._id)) setError(errorText(failure, otherwise));
    else showToast(later, FAILED_MS);
  }
  /** After a failure: another administrator may have been first. */
  async function readAgain() {
    const now = await social.adminUser(token, person).catch(() => null);
    if (!now) return;
    setStanding(now.user);
    setOverview((held) => held && { ...NOTHING, ...now });
  }
  async function run(call: () => Promise<unknown>, done: string, failed: string): Promise<boolean> {
    if (isBusy.current) return false;
    isBusy.current = true;
    setBusy(true);
    setError('');
    try {
      await call();
      showToast(done);
      target.onDone?.();
      // Another person's sheet may have opened meanwhile.
      if (isAdminTargetOpen(target._id)) closeAdminActions();
      return true;
    } catch (failure) {
      tell(failure, 'That did not work', failed);
      void readAgain();
      return false;
    } finally {
      isBusy.current = false;
      setBusy(false);
    }
  }

  async function loadOverview() {
    setOverview(null);
    try {
      setOverview({ ...NOTHING, ...(await social.adminUser(token, person)) });
    } catch (failure) {
      setError(errorText(failure, 'Could not load'));
      setOverview(NOTHING);
    }
  }

  return {
    busy,
    error,
    clearError: () => setError(''),
    standing,
    overview,
    loadOverview,
    takeDown: (kind: TakedownKind, id: string) =>
      run(() => social.adminTakedown(token, kind, id), 'Removed from the app', NOT_REMOVED),
    restrict: (hours: number, reason: string) =>
      run(
        () => social.adminRestrict(token, person, hours, reason.trim(), target.reportId ?? null, seen),
        `@${username} is restricted`,
        `Could not restrict @${username}`,
      ),
    lift: () =>
      run(
        () => social.adminLiftRestriction(token, person, seen),
        `@${username} is no longer restricted`,
        `Could not lift the restriction of @${username}`,
      ),
    suspend: (reason: string) =>
      run(
        () => social.adminSuspend(token, person, reason.trim(), true, target.reportId ?? null, seen),
        `@${username} is suspended`,
        `Could not suspend @${username}`,
      ),
    unsuspend: () =>
      run(
        () => social.adminSuspend(token, person, '', false, null, seen),
        `@${username} is unsuspended`,
        `Could not unsuspend @${username}`,
      ),
    async removeItem(kind: TakedownKind, id: string) {
      if (removing.current.has(id)) return;
      removing.current.add(id);
      setError('');
      try {
        await social.adminTakedown(token, kind, id);
        showToast('Removed');
        await loadOverview();
      } catch (failure) {
        tell(failure, 'Could not remove', NOT_REMOVED);
        void readAgain();
      } finally {
        removing.current.delete(id);
      }
    },
  };
}

export type AdminActions = ReturnType<typeof useAdminActions>;
