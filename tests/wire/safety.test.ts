import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { social } from '#/social';
import type { SessionReply } from '#/contract/auth';
import { resolveChatMedia, uploadChatMedia } from '#/crypto/chatMedia';
import { refreshMediaKey, uploadMedia } from '#/media';
import { readFile } from '#/platform/files';
import { withServer } from './server';
import './xhr';

const PIXEL =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==';
const PIXEL_BYTES = Buffer.from(PIXEL.split(',')[1]!, 'base64');

const server = withServer();
let boss: SessionReply;

beforeAll(async () => {
  boss = await newAdmin('Boss');
});

async function newAdmin(name: string): Promise<SessionReply> {
  const session = await server.newAccount(name);
  server.app.db.run('UPDATE accounts SET is_admin = 1 WHERE id = ?', session.user.user_id);
  return session;
}

async function friends(...names: [string, string]): Promise<[SessionReply, SessionReply]> {
  const [one, other] = [await server.newAccount(names[0]), await server.newAccount(names[1])];
  await social.follow(one.token, other.user.username, true);
  await social.follow(other.token, one.user.username, true);
  return [one, other];
}

/** The newest open report about somebody, as an administrator finds it. */
async function reportAbout(username: string, by = boss) {
  const { reports } = await social.adminReports(by.token, 'open');
  const report = reports.find(({ target }) => target === username)!;
  return { report, detail: await social.adminReportDetail(by.token, report.id) };
}

describe('a report on child safety keeps what it is about', () => {
  const statusFor = async ({ user }: SessionReply, media: string) => {
    const key = server.app.media.keyOf(user.user_id);
    return (await fetch(`${server.address}/media/${media}?k=${key}`)).status;
  };

  test('when its author deletes the post, for administrators alone, until it is closed', async () => {
    const [author, reader] = await friends('Mila', 'Nils');
    const photo = await uploadMedia(author.token, { uri: PIXEL, mimeType: 'image/png' });
    const post = await social.createVisualPost(author.token, {
      media_kind: 'image',
      media_ref: photo.media_id,
      caption: 'write to me',
    });
    await social.visualReport(reader.token, post.id, 'child_safety', '', []);
    await social.deleteVisualPost(author.token, post.id);
    const { report, detail } = await reportAbout('mila');
    expect(detail.content).toMatchObject({ exists: false, caption: 'write to me', media_id: photo.media_id });
    const everybody = [boss, author, reader];
    const statuses = () => Promise.all(everybody.map((each) => statusFor(each, photo.media_id)));
    expect(await statuses()).toEqual([200, 404, 404]);
    await social.adminResolve(boss.token, report.id, 'dismissed');
    expect(await statuses()).toEqual([404, 404, 404]);
    expect(readdirSync(join(server.app.settings.data, 'reports'))).toEqual([]);
  });

  test('also a photo of a chat that was unsent, which an escalation hands on opened', async () => {
    const [author, reader] = await friends('Otto', 'Pia');
    const { media_id, media_secret } = await uploadChatMedia(author.token, {
      uri: PIXEL,
      mimeType: 'image/png',
    });
    const sent = await social.dmSend(author.token, {
      username: 'pia',
      kind: 'image',
      media_id,
      media_secret,
    });
    await social.reportMessage(reader.token, 'dm', sent.message.id, 'child_safety', '', []);
    await social.dmUnsend(author.token, sent.message.id);

    const { report, detail } = await reportAbout('otto');
    await refreshMediaKey(boss.token, boss.user.user_id);
    const address = await resolveChatMedia(detail.content);
    expect(PIXEL_BYTES.equals(await readFile(address ?? ''))).toBe(true);

    // A disk that is full, or not there: nothing may look done.
    const incidents = join(server.app.settings.data, 'incidents');
    writeFileSync(incidents, '');
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    await expect(social.adminEscalateCsae(boss.token, report.id)).rejects.toThrow(/nothing was done/);
    log.mockRestore();
    expect((await reportAbout('otto')).detail.target.banned).toBe(false);
    rmSync(incidents);

    const told = await social.adminEscalateCsae(boss.token, report.id);
    // The answer was lost.
    expect(await social.adminEscalateCsae(boss.token, report.id)).toEqual(told);
    const folder = join(incidents, report.id);
    expect(PIXEL_BYTES.equals(readFileSync(join(folder, `${media_id}.png`)))).toBe(true);
    expect(JSON.parse(readFileSync(join(folder, 'report.json'), 'utf8'))).toMatchObject({
      reporter: 'pia',
      escalated_by: 'boss',
    });
    const measures = server.app.db.all('SELECT admin_id, kind FROM measures WHERE report_id = ?', report.id);
    expect(measures).toEqual([{ admin_id: boss.user.user_id, kind: 'suspend' }]);
    expect(existsSync(join(server.app.settings.data, 'reports', report.id))).toBe(false);
  });
});

test('one person who floods the lists hides nobody else', async () => {
  const [loud, quiet] = await friends('Quentin', 'Rosa');
  await social.reportUser(quiet.token, 'quentin', 'child_safety', 'help', []);
  await social.supportCreate(quiet.token, 'help', []);
  const { db } = server.app;
  // As many as the lists hold, each newer than what the other one sent.
  const copies = `WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < :most)`;
  db.run(
    `${copies} INSERT INTO reports (id, kind, target_id, target, target_name, reporter_id, reporter, reason, detail,
       shots, snapshot, created_at)
     SELECT 'flood' || i, 'user', :other, 'rosa', '', :me, 'quentin', 'child_safety', '', '[]', '', unixepoch() + i FROM n`,
    { most: 5001, me: loud.user.user_id, other: quiet.user.user_id },
  );
  db.run(
    `${copies} INSERT INTO support_tickets (id, account_id, text, shots, created_at)
     SELECT 'flood' || i, :me, 'x', '[]', unixepoch() + i FROM n`,
    { most: 501, me: loud.user.user_id },
  );
  const { reports } = await social.adminReports(boss.token, 'open');
  expect(reports.findIndex(({ reporter }) => reporter === 'rosa')).toBe(50);
  expect(reports).toHaveLength(5000);
  const { tickets } = await social.adminSupport(boss.token, 'pending');
  expect(tickets.findIndex(({ user }) => user.username === 'rosa')).toBe(50);
  db.run("DELETE FROM reports WHERE id LIKE 'flood%'");
  db.run("DELETE FROM support_tickets WHERE id LIKE 'flood%'");
});

test('an administrator neither sees nor settles reports about themselves', async () => {
  const [suspect, victim] = [await newAdmin('Sven'), await server.newAccount('Tara')];
  await social.reportUser(victim.token, 'sven', 'child_safety', 'it was him', []);
  const { report } = await reportAbout('sven');
  const { reports } = await social.adminReports(suspect.token, 'open');
  expect(reports.filter(({ target }) => target === 'sven')).toEqual([]);
  const [all, others] = await Promise.all([boss, suspect].map(({ token }) => social.adminCounts(token)));
  expect(all!.reports - others!.reports).toBe(1);
  expect((await social.adminUser(suspect.token, 'sven')).reports_against).toBe(0);
  for (const measure of [
    social.adminReportDetail(suspect.token, report.id),
    social.adminResolve(suspect.token, report.id, 'dismissed'),
    social.adminEscalateCsae(suspect.token, report.id),
  ]) {
    await expect(measure).rejects.toThrow("isn't there any more");
  }
  expect((await reportAbout('sven')).report.reporter).toBe('tara');
});

test('a support message that leaves the inbox stays with who wrote it, as does its answer', async () => {
  const { token } = await server.newAccount('Uma');
  await social.supportCreate(token, 'Where are my drafts?', []);
  const inbox = async (box: 'pending' | 'sent') =>
    (await social.adminSupport(boss.token, box)).tickets.filter(({ user }) => user.username === 'uma');
  const [{ id } = { id: '' }] = await inbox('pending');
  await social.adminSupportReply(boss.token, id, 'Below “Drafts”.');
  await social.adminSupportDelete(boss.token, id);
  expect(await inbox('sent')).toEqual([]);
  expect((await social.supportMine(token)).tickets).toMatchObject([{ reply: 'Below “Drafts”.' }]);
});
