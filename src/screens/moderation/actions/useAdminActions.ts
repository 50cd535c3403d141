import { useEffect, useRef, useState } from 'react';
import type { AdminUserOverview, TakedownKind } from '#/contract/admin';
import { closeAdminActions, getAdminToken, type OpenAdminTarget } from '#/lib/adminSession';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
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
  const { busy, error, setError, run, runBeside } = useAction();
  /** Ids of what is being taken down: a second tap does nothing. */
  const removing = useRef(new Set<string>());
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

  /** After a failure: another administrator may have been first. */
  function readAgain(failure: unknown): never {
    const take = (now: AdminUserOverview) => {
      setStanding(now.user);
      setOverview((held) => held && { ...NOTHING, ...now });
    };
    social.adminUser(token, person).then(take, () => undefined);
    throw failure;
  }
  const decide = (call: () => Promise<unknown>, done: string, failed: string) =>
    run(
      async (isStillHere) => {
        await call().catch(readAgain);
        showToast(done);
        target.onDone?.();
        // Another person's sheet may have opened meanwhile.
        if (isStillHere()) closeAdminActions();
      },
      { failed: 'That did not work', later: () => showToast(failed, FAILED_MS) },
    );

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
      decide(() => social.adminTakedown(token, kind, id), 'Removed from the app', NOT_REMOVED),
    restrict: (hours: number, reason: string) =>
      decide(
        () => social.adminRestrict(token, person, hours, reason.trim(), target.reportId ?? null, seen),
        `@${username} is restricted`,
        `Could not restrict @${username}`,
      ),
    lift: () =>
      decide(
        () => social.adminLiftRestriction(token, person, seen),
        `@${username} is no longer restricted`,
        `Could not lift the restriction of @${username}`,
      ),
    suspend: (reason: string) =>
      decide(
        () => social.adminSuspend(token, person, reason.trim(), true, target.reportId ?? null, seen),
        `@${username} is suspended`,
        `Could not suspend @${username}`,
      ),
    unsuspend: () =>
      decide(
        () => social.adminSuspend(token, person, '', false, null, seen),
        `@${username} is unsuspended`,
        `Could not unsuspend @${username}`,
      ),
    async removeItem(kind: TakedownKind, id: string) {
      if (removing.current.has(id)) return;
      removing.current.add(id);
      await runBeside(
        async () => {
          await social.adminTakedown(token, kind, id).catch(readAgain);
          showToast('Removed');
          await loadOverview();
        },
        { failed: 'Could not remove', later: () => showToast(NOT_REMOVED, FAILED_MS) },
      );
      removing.current.delete(id);
    },
  };
}

export type AdminActions = ReturnType<typeof useAdminActions>;
