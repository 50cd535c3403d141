import type { TakedownKind } from '#/contract/admin';
import * as check from '../check';
import type { Core } from '../core';
import { now } from '../ids';
import { dropFiles } from '../media/kept';
import { suspend, timeOut, unsuspend } from '../people/standing';
import { refuse } from '../refusal';
import { timeOutOf, type Account } from '../sessions';

const TAKEDOWN_KINDS: TakedownKind[] = [
  'voice',
  'moment',
  'story',
  'note',
  'comment_voice',
  'comment_moment',
  'comment_story',
];
const REMOVED_NAMES: Record<TakedownKind, string> = {
  voice: 'voice post',
  moment: 'Moment',
  story: 'story',
  note: 'note',
  comment_voice: 'comment',
  comment_moment: 'comment',
  comment_story: 'comment',
};
/** The end of the year 9999: later times have no date that a phone could show. */
const LAST_SECOND = 253_402_300_799;

export function measures(core: Core): void {
  const { route, db, people, content } = core;
  route('/admin/takedown', ({ me, body }) => {
    const kind = check.oneOf(body.kind, TAKEDOWN_KINDS, 'The kind');
    const id = check.id(body.id, 'The item');
    const reason = check.optionalText(body.reason, 'The reason', { most: 500 });
    const item = content.of(kind)?.find(id);
    if (!item?.exists) refuse(404, 'That was removed already');
    content.of(kind)?.remove(id);
    note(core, me, item.author_id, `takedown ${kind} ${id}`, reason ?? '');
    const why = reason ? `: ${reason}` : ' because it broke the community rules';
    people.notify({
      to: item.author_id,
      actor: null,
      kind: 'removed',
      text: `Your ${REMOVED_NAMES[kind]} was removed${why}.`,
    });
  });

  route('/admin/restrict', ({ me, body }) => {
    const report = check.optionalId(body.report_id, 'The report');
    const target = targetOf(core, me, body, report);
    refuseToOverrule(core, me, target, body.seen);
    if ('lift' in body && body.lift === true) {
      note(core, me, target.id, 'lift', '');
      return timeOut(core, target.id, null);
    }
    // Any length is taken, as the end of the time-out is capped below.
    const hours = check.number(body.hours, 'The time-out', { most: Number.MAX_VALUE });
    if (hours <= 0) refuse(400, 'The time-out must last a while');
    const reason = check.optionalText(body.reason, 'The reason', { most: 500 }) ?? '';
    note(core, me, target.id, 'restrict', reason, report);
    timeOut(core, target.id, Math.min(Math.ceil(now() + hours * 3600), LAST_SECOND), reason);
  });

  route('/admin/suspend', ({ me, body }) => {
    const report = check.optionalId(body.report_id, 'The report');
    const target = targetOf(core, me, body, report);
    refuseToOverrule(core, me, target, body.seen);
    const on = check.flag(body.on, 'The suspension');
    const reason = check.optionalText(body.reason, 'The reason', { most: 500 }) ?? '';
    note(core, me, target.id, on ? 'suspend' : 'unsuspend', reason, report);
    if (!on) return unsuspend(core, target.id);
    suspend(core, target.id, reason);
    // An open child-safety report stays open: it can still be escalated. One that a colleague dismissed is on record as
    // what came of it.
    const isClosed = db.run(
      `UPDATE reports SET status = 'suspended'
       WHERE id = ? AND (status = 'dismissed' OR status = 'open' AND reason <> 'child_safety')`,
      report,
    );
    if (report !== null && isClosed > 0) dropFiles(core, report);
  });
}

/** Puts on record who took a measure against whom. */
export function note(
  { db }: Core,
  me: Account,
  target: string,
  kind: string,
  reason: string,
  report: string | null = null,
): void {
  db.insert('measures', {
    admin_id: me.id,
    target_id: target,
    kind,
    reason,
    report_id: report,
    taken_at: now(),
  });
}

/** Whom a measure is about: with a `report` the account that was reported there, whatever it is called by now. */
function targetOf(
  { db, people }: Core,
  me: Account,
  { target: username, user_id }: { target?: unknown; user_id?: unknown },
  report: string | null,
): Account {
  const reported = db.get<{ id: string }>('SELECT target_id AS id FROM reports WHERE id = ?', report);
  const target =
    people.named(reported ? { user_id: reported.id } : { username, user_id }) ??
    refuse(404, 'User not found');
  return target.id === me.id ? refuse(400, "You can't do that to yourself") : target;
}

/**
 * Refuses when a colleague has acted meanwhile. `seen`: how the account stood when the measure was chosen; older apps
 * don't say.
 */
function refuseToOverrule({ db }: Core, me: Account, target: Account, seen: unknown): void {
  if (seen === undefined || seen === null) return;
  const { banned, restricted } = check.record(seen, 'The standing');
  const until = restricted ? check.number(check.record(restricted, 'The standing').until, 'The standing') : 0;
  const wasBanned = check.flag(banned, 'The standing');
  const isSame =
    wasBanned === (target.suspended_reason !== null) &&
    (until > now() ? until : 0) === (timeOutOf(target)?.until ?? 0);
  if (isSame) return;
  const last = db.get<{ admin_id: string }>(
    `SELECT admin_id FROM measures WHERE target_id = ? AND kind IN ('restrict', 'lift', 'suspend', 'unsuspend')
     ORDER BY id DESC LIMIT 1`,
    target.id,
  );
  // The administrator's own measure, whose answer was lost.
  if (last?.admin_id === me.id) return;
  refuse(409, 'Somebody else has acted on this account meanwhile. Look at how it stands now, then decide.');
}
