import * as check from '../check';
import type { Core } from '../core';
import { dropFiles } from '../media/kept';
import { suspend } from '../people/standing';
import { refuse } from '../refusal';
import { timeOutOf, type Account } from '../sessions';
import { reportedContent, saveIncident } from './evidence';
import { note } from './measures';
import {
  COMPLAINT,
  isChildSafety,
  IS_OTHER,
  LISTED,
  toAdminReport,
  WORDS_LENGTH,
  type ListedReport,
  type Named,
  type ReportRow,
} from './reports';
import { beyondShare } from './share';

const QUEUE_MOST = 5000;
/** In bytes: of what people wrote in all reports that are listed. */
const LENGTH_MOST = 2_000_000;
const CHILD_SAFETY_REASON = 'Child safety';

export function queue(core: Core): void {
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
    // The shares decide what finds room, also against thousands of false reports on child safety.
    const order = 'is_beyond, is_other, created_at DESC';
    const share = beyondShare('reporter_id, is_other', 'created_at', 'length');
    const rows = db.all<ListedReport>(
      `SELECT ${LISTED} FROM
         (SELECT *, total(length) OVER (ORDER BY ${order} ROWS UNBOUNDED PRECEDING) AS length_so_far FROM
            (SELECT *, ${share} AS is_beyond FROM
               (SELECT id, reporter_id, created_at, ${IS_OTHER} AS is_other, ${WORDS_LENGTH} AS length
                FROM reports WHERE status = ? AND target_id <> ?)
             ORDER BY ${order} LIMIT ${QUEUE_MOST})) AS places
         CROSS JOIN reports ON reports.id = places.id
       WHERE length_so_far <= ${LENGTH_MOST}
       ORDER BY is_other, is_beyond, reports.created_at DESC`,
      status,
      me.id,
    );
    const named = db.all<Named>(
      'SELECT id, username, name, suspended_reason FROM accounts WHERE id IN (SELECT value FROM json_each(?))',
      JSON.stringify(rows.flatMap((row) => [row.target_id, row.reporter_id])),
    );
    const byId = new Map(named.map((person) => [person.id, person]));
    return {
      reports: rows.map((row) => toAdminReport(row, byId.get(row.target_id), byId.get(row.reporter_id))),
    };
  });

  route('/admin/report/detail', ({ me, body }) => {
    const report = reportOf(me, body.report_id);
    const target = people.byId(report.target_id);
    const others = db.get<{ n: number }>(
      `SELECT count(DISTINCT ${COMPLAINT}) AS n FROM reports
       WHERE target_id = ? AND ${COMPLAINT} <> (SELECT ${COMPLAINT} FROM reports WHERE id = ?)`,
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
