import type { AdminMediaItem, AdminPost, AdminUserRow, TakedownKind } from '#/contract/admin';
import * as check from '../check';
import type { ContentItem } from '../content';
import type { Core, Family } from '../core';
import { now } from '../ids';
import { dropFiles } from '../media/kept';
import { suspend, timeOut, unsuspend } from '../people/standing';
import { refuse } from '../refusal';
import type { SignedIn } from '../route';
import { timeOutOf, type Account } from '../sessions';
import { captionOf, reportedContent, saveIncident } from './evidence';
import { isChildSafety, toAdminReport, type ReportRow } from './reports';
import { toTicket, type TicketRow } from './support';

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
const PEOPLE_PAGE = 30;
const OVERVIEW_MOST = 50;
const QUEUE_MOST = 5000;
const INBOX_MOST = 500;
/** So many of each sender's newest stand in the list's own order; the rest come after everybody else's. */
const SHARE = 50;
/** The end of the year 9999: later times have no date that a phone could show. */
const LAST_SECOND = 253_402_300_799;
const CHILD_SAFETY_REASON = 'Child safety';

export const admin: Family = {
  steps: [
    {
      name: 'admin: measures',
      sql: `
        -- who took which measure against whom, and the report that led to it
        CREATE TABLE measures (
          id INTEGER PRIMARY KEY AUTOINCREMENT,
          admin_id TEXT NOT NULL,
          target_id TEXT NOT NULL,
          kind TEXT NOT NULL,
          reason TEXT NOT NULL,
          report_id TEXT,
          taken_at REAL NOT NULL
        );
      `,
    },
  ],
  routes(core) {
    const asAdmin: Core = { ...core, ...adminRoutes(core) };
    queue(asAdmin);
    actions(asAdmin);
    accounts(asAdmin);
    supportInbox(asAdmin);
  },
};

/** Asks each time: the right can be taken away while the console is open. */
function adminRoutes({ route, slowRoute }: Core): Pick<Core, 'route' | 'slowRoute'> {
  const refuseOthers = ({ me }: Pick<SignedIn<'/admin/counts'>, 'me'>) => {
    if (me.is_admin !== 1) refuse(403, 'Only administrators can do that');
  };
  return {
    route: (path, handler) =>
      route(path, (call: SignedIn<typeof path>) => {
        refuseOthers(call);
        return handler(call);
      }),
    slowRoute: (path, handler) =>
      slowRoute(path, async (call: SignedIn<typeof path>) => {
        refuseOthers(call);
        return handler(call);
      }),
  };
}

/** Puts on record who took a measure against whom. */
function note(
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

/** For ORDER BY: a sender of thousands can't push what others sent out of the list. */
const beyondShare = (sender: string, time: string) =>
  `row_number() OVER (PARTITION BY ${sender} ORDER BY ${time} DESC) > ${SHARE}`;

function queue(core: Core): void {
  const { route, slowRoute, db, people, content, settings } = core;
  /** Nobody judges in their own case, nor learns who reported them. */
  const reportOf = (me: Account, value: unknown) =>
    db.get<ReportRow>(
      'SELECT * FROM reports WHERE id = ? AND target_id <> ?',
      check.id(value, 'The report'),
      me.id,
    ) ?? refuse(404, "That report isn't there any more");

  route('/admin/counts', ({ me }) => ({
    reports: countOf("SELECT count(*) AS n FROM reports WHERE status = 'open' AND target_id <> ?", me.id),
    support: countOf("SELECT count(*) AS n FROM support_tickets WHERE status = 'pending' AND is_removed = 0"),
  }));
  const countOf = (sql: string, ...values: string[]) => db.get<{ n: number }>(sql, ...values)?.n ?? 0;

  route('/admin/reports', ({ me, body }) => {
    const status = check.oneOf(body.status, ['open', 'dismissed'], 'The status');
    const rows = db.all<ReportRow>(
      `SELECT * FROM reports WHERE status = ? AND target_id <> ?
       ORDER BY ${beyondShare('reporter_id', 'created_at')}, reason <> 'child_safety', created_at DESC
       LIMIT ${QUEUE_MOST}`,
      status,
      me.id,
    );
    return {
      reports: rows.map((row) =>
        toAdminReport(row, people.byId(row.target_id), people.byId(row.reporter_id)),
      ),
    };
  });

  route('/admin/report/detail', ({ me, body }) => {
    const report = reportOf(me, body.report_id);
    const target = people.byId(report.target_id);
    const others = db.get<{ n: number }>(
      'SELECT count(*) AS n FROM reports WHERE target_id = ? AND id <> ?',
      report.target_id,
      report.id,
    );
    return {
      content: reportedContent(core, report),
      target: {
        username: target?.username ?? report.target,
        user_id: target?.id,
        banned: target?.suspended_reason != null,
        restricted: target ? timeOutOf(target) : null,
        other_reports: others?.n ?? 0,
      },
      shots: JSON.parse(report.shots) as string[],
    };
  });

  /** Escalations that are being saved, by report id: a second one of the same report waits for the first. */
  const escalations = new Map<string, Promise<void>>();

  route('/admin/report/resolve', ({ me, body }) => {
    check.oneOf(body.status, ['dismissed'], 'The status');
    const { id, status } = reportOf(me, body.report_id);
    if (status === 'dismissed') return;
    // Another administrator has acted on the report meanwhile: that stays on record.
    if (status !== 'open' || escalations.has(id)) refuse(409, 'That report was dealt with already');
    db.run("UPDATE reports SET status = 'dismissed' WHERE id = ?", id);
    dropFiles(core, id);
  });

  slowRoute('/admin/escalate_csae', async ({ me, body }) => {
    const report = reportOf(me, body.report_id);
    if (!isChildSafety(report)) refuse(400, 'Only a child-safety report can be escalated');
    const target = people.byId(report.target_id);
    // Of an escalated report only the answer was lost: it is given again.
    if (report.status !== 'escalated') {
      const running = escalations.get(report.id) ?? escalate(me, report);
      escalations.set(report.id, running);
      await running.finally(() => escalations.delete(report.id));
    }
    // There is no mailer here: the incident waits in its folder.
    const contact = settings.safetyEmail || 'the child safety contact';
    return { banned_username: target?.username ?? report.target, emailed_ok: false, notified_email: contact };
  });

  async function escalate(me: Account, report: ReportRow): Promise<void> {
    await saveIncident(core, report, me);
    db.write(() => {
      db.run("UPDATE reports SET status = 'escalated' WHERE id = ?", report.id);
      note(core, me, report.target_id, 'suspend', CHILD_SAFETY_REASON, report.id);
      if (people.byId(report.target_id)) suspend(core, report.target_id, CHILD_SAFETY_REASON);
      // Chats go on showing what a suspended account wrote, so the message itself is removed.
      if (report.content_id !== null) content.of(report.kind)?.remove(report.content_id);
      dropFiles(core, report.id);
    });
  }
}

function actions(core: Core): void {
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
    // A child-safety report stays open: it can still be escalated.
    const isClosed = db.run(
      "UPDATE reports SET status = 'suspended' WHERE id = ? AND status = 'open' AND reason <> 'child_safety'",
      report,
    );
    if (report !== null && isClosed > 0) dropFiles(core, report);
  });
}

function accounts(core: Core): void {
  const { route, db, people, content } = core;

  route('/admin/user', ({ me, body }) => {
    const target =
      people.named({ username: body.target, user_id: body.user_id }) ?? refuse(404, 'User not found');
    const of = (kind: TakedownKind) => {
      const family = content.of(kind);
      // Lists go without the words that lie over a picture.
      return family?.ofAuthor(target.id, OVERVIEW_MOST).flatMap(({ id }) => family.find(id) ?? []) ?? [];
    };
    const [note] = of('note');
    const comments = (['comment_voice', 'comment_moment', 'comment_story'] as const).flatMap((kind) =>
      of(kind).map((item) => ({ ...toMedia(item), kind, text: item.text })),
    );
    const against = db.get<{ n: number }>(
      'SELECT count(*) AS n FROM reports WHERE target_id = ? AND target_id <> ?',
      target.id,
      me.id,
    );
    return {
      user: { banned: target.suspended_reason !== null, restricted: timeOutOf(target) },
      reports_against: against?.n ?? 0,
      note: note ? { ...toMedia(note), text: note.text } : null,
      stories: of('story').map(toPost),
      posts: of('voice').map(toPost),
      moments: of('moment').map(toPost),
      comments,
    };
  });

  route('/admin/users', ({ body }) => {
    const q = (check.optionalText(body.q, 'The search', { most: 100 }) ?? '').trim().replace(/^@/, '');
    const filter = check.oneOf(body.filter, ['all', 'restricted', 'suspended'], 'The filter');
    const offset = check.number(body.offset, 'The place in the list', { least: 0, whole: true });
    const chosen = `(username LIKE :q ESCAPE '\\' OR name LIKE :q ESCAPE '\\')
      AND (:filter <> 'suspended' OR suspended_reason IS NOT NULL)
      AND (:filter <> 'restricted' OR restricted_until > :now)`;
    const asked = { q: `%${q.replace(/[\\%_]/g, '\\$&')}%`, filter, now: now() };
    const rows = db.all<Account>(
      `SELECT * FROM accounts WHERE ${chosen} ORDER BY created_at DESC, id LIMIT ${PEOPLE_PAGE} OFFSET :offset`,
      { ...asked, offset },
    );
    const total = db.get<{ n: number }>(`SELECT count(*) AS n FROM accounts WHERE ${chosen}`, asked)?.n ?? 0;
    return { users: rows.map(toRow), total, has_more: offset + rows.length < total };
  });
}

function supportInbox({ route, db, people }: Core): void {
  route('/admin/support/list', ({ body }) => {
    const box = check.oneOf(body.box, ['pending', 'sent'], 'The box');
    const rows = db.all<TicketRow>(
      `SELECT * FROM support_tickets WHERE status = ? AND is_removed = 0
       ORDER BY ${beyondShare('account_id', 'created_at')}, coalesce(replied_at, created_at) DESC
       LIMIT ${INBOX_MOST}`,
      box,
    );
    return {
      tickets: rows.map((row) => ({
        ...toTicket(row),
        user: { username: people.summary(row.account_id).username },
      })),
    };
  });

  route('/admin/support/reply', ({ body }) => {
    const id = check.id(body.id, 'The message');
    const text = check.text(body.text, 'Your reply', { most: 4000 }).trim();
    const ticket = db.get<TicketRow>('SELECT * FROM support_tickets WHERE id = ? AND is_removed = 0', id);
    if (!ticket) refuse(404, "That message isn't there any more");
    if (ticket.status === 'sent' && ticket.reply === text) return;
    if (ticket.status === 'sent') refuse(409, 'That message was answered already');
    db.run(
      "UPDATE support_tickets SET status = 'sent', reply = ?, replied_at = ? WHERE id = ?",
      text,
      now(),
      ticket.id,
    );
    people.notify({
      to: ticket.account_id,
      actor: null,
      kind: 'support_reply',
      text: 'We answered your message. Read it in Settings, under “Report a problem”.',
    });
  });

  // Only the team's list loses it: its author keeps the message and the answer.
  route('/admin/support/delete', ({ body }) => {
    db.run('UPDATE support_tickets SET is_removed = 1 WHERE id = ?', check.id(body.id, 'The message'));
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

function toPost(item: ContentItem): AdminPost {
  return { ...toMedia(item), caption: captionOf(item) };
}

function toMedia({ id, media_id, media_kind, poster_id, duration_s }: ContentItem): AdminMediaItem {
  return { id, media_id, media_kind, poster_id, duration_s };
}

function toRow(account: Account): AdminUserRow {
  const { id, username, name, created_at, suspended_reason } = account;
  const banned = suspended_reason !== null;
  return { user_id: id, username, name, created_at, banned, restricted: timeOutOf(account) };
}
