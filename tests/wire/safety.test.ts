import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { AuthClient } from '#/authClient';
import { social } from '#/social';
import type { SessionReply } from '#/contract/auth';
import { resolveChatMedia, uploadChatMedia } from '#/crypto/chatMedia';
import { refreshMediaKey, uploadMedia } from '#/media';
import { readFile } from '#/platform/files';
import { sendReport } from '#/screens/moderation/report/reportTarget';
import { deleteAccount } from '../../server/people/standing';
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
  await social.follow(one.token, { username: other.user.username }, true);
  await social.follow(other.token, { username: one.user.username }, true);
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

  test('with the words and the recording laid over a photo, and a voice intro beside a picture', async () => {
    const [author, reader] = await friends('Jana', 'Kurt');
    const upload = async (uri: string, type: 'image' | 'audio') =>
      (await uploadMedia(author.token, { uri, type })).media_id;
    const sound = URL.createObjectURL(new Blob(['ID3 a voice']));
    const [photo, face] = [await upload(PIXEL, 'image'), await upload(PIXEL, 'image')];
    const [spoken, intro] = [await upload(sound, 'audio'), await upload(sound, 'audio')];
    const elsewhere = await uploadMedia(reader.token, { uri: PIXEL, mimeType: 'image/png' });
    const post = await social.createVisualPost(author.token, {
      media_kind: 'image',
      media_ref: photo,
      caption: 'hello',
      edit: {
        overlays: [
          { type: 'text', text: 'write to me', color: '#fff', font: 'default', align: 'center', bg: null },
          { type: 'voice', media_id: spoken, duration_s: 1 },
          { type: 'voice', media_id: elsewhere.media_id, duration_s: 1 },
        ],
      },
    });
    await social.visualReport(reader.token, post.id, 'child_safety', '', []);
    await social.deleteVisualPost(author.token, post.id);
    const filesOf = (report: string) => readdirSync(join(server.app.settings.data, 'reports', report)).sort();
    const { report, detail } = await reportAbout('jana');
    expect(detail.content).toMatchObject({ text: 'write to me', caption: 'hello\nwrite to me' });
    expect(filesOf(report.id)).toEqual([photo, spoken].sort());
    await social.adminResolve(boss.token, report.id, 'dismissed');

    await social.updateProfile(author.token, {
      avatar_kind: 'photo',
      avatar_ref: face,
      intro_ref: intro,
      intro_dur: 1,
    });
    await social.reportUser(reader.token, { username: 'jana' }, 'child_safety', '', []);
    const about = await reportAbout('jana');
    expect(filesOf(about.report.id)).toEqual([face, intro].sort());
    await social.adminResolve(boss.token, about.report.id, 'dismissed');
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

  test('each photo of an album, however often the report is sent', async () => {
    const [author, reader] = await friends('Cora', 'Dirk');
    const photos: { id: string; file: string }[] = [];
    for (const album of ['album:0:2', 'album:1:2']) {
      const { media_id, media_secret } = await uploadChatMedia(author.token, {
        uri: PIXEL,
        mimeType: 'image/png',
      });
      const sent = { username: 'dirk', kind: 'image', media_id, media_secret, album } as const;
      photos.push({ id: (await social.dmSend(author.token, sent)).message.id, file: media_id });
    }
    const [messageId, ...albumIds] = photos.map(({ id }) => id);
    const target = { messageId, albumIds };
    for (let tries = 0; tries < 2; tries += 1)
      await sendReport(reader.token, target, 'child_safety', '', [], 'album-report');
    for (const { id } of photos) await social.dmUnsend(author.token, id);
    const kept = server.app.db.all<{ file: string }>(
      `SELECT report_files.id AS file FROM reports JOIN report_files ON report_id = reports.id
       WHERE target = 'cora'`,
    );
    expect(kept.map(({ file }) => file).sort()).toEqual(photos.map(({ file }) => file).sort());
    // Nobody seems to be reported ten times for ten photos.
    expect((await reportAbout('cora')).detail.target.other_reports).toBe(0);
    expect((await social.adminUser(boss.token, { username: 'cora' })).reports_against).toBe(1);
  });

  test('also a post that somebody shared in a chat, with the name of its author', async () => {
    const [author, friend] = await friends('Edda', 'Falk');
    const reader = await server.newAccount('Gesa');
    const { media_id } = await uploadMedia(author.token, { uri: PIXEL, mimeType: 'image/png' });
    const photo = { media_kind: 'image', media_ref: media_id, caption: 'write to me' } as const;
    const post = await social.createVisualPost(author.token, photo);
    const share = { username: 'gesa', kind: 'moment', post_id: post.id } as const;
    const { message } = await social.dmSend(friend.token, share);
    await social.reportMessage(reader.token, 'dm', message.id, 'child_safety', '', []);
    await social.deleteVisualPost(author.token, post.id);
    const { detail } = await reportAbout('falk');
    expect(detail.content).toMatchObject({ text: 'Shared a post by @edda\nwrite to me', media_id });
    expect(await statusFor(boss, media_id)).toBe(200);
  });

  test('as it was sent when its key opens nothing, however often the escalation is tried', async () => {
    const [author, reader] = await friends('Bert', 'Cleo');
    const { media_id, media_secret } = await uploadChatMedia(author.token, {
      uri: PIXEL,
      mimeType: 'image/png',
    });
    const { message } = await social.dmSend(author.token, {
      username: 'cleo',
      kind: 'image',
      media_id,
      media_secret: { ...media_secret, mk: Buffer.alloc(32).toString('base64') },
    });
    const sent = readFileSync(server.app.media.path({ id: media_id }));
    await social.reportMessage(reader.token, 'dm', message.id, 'child_safety', '', []);
    const { report } = await reportAbout('bert');

    // The files are there already when the first try fails.
    const folder = join(server.app.settings.data, 'incidents', report.id);
    mkdirSync(join(folder, 'report.json'), { recursive: true });
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    await expect(social.adminEscalateCsae(boss.token, report.id)).rejects.toThrow(/nothing was done/);
    log.mockRestore();
    rmSync(join(folder, 'report.json'), { recursive: true });

    // Two administrators decide at the same time.
    const admins = [boss, await newAdmin('Ida')];
    await Promise.all(admins.map(({ token }) => social.adminEscalateCsae(token, report.id)));
    expect(server.app.db.all('SELECT id FROM measures WHERE report_id = ?', report.id)).toHaveLength(1);
    expect(readdirSync(folder).sort()).toEqual([`${media_id}.png`, 'report.json'].sort());
    expect(sent.equals(readFileSync(join(folder, `${media_id}.png`)))).toBe(true);
  });

  test('also when somebody dismissed it while somebody else decides to escalate it', async () => {
    const [author, reader] = await friends('Rolf', 'Sara');
    const photo = await uploadMedia(author.token, { uri: PIXEL, mimeType: 'image/png' });
    const post = await social.createVisualPost(author.token, {
      media_kind: 'image',
      media_ref: photo.media_id,
    });
    const { media_id, media_secret } = await uploadChatMedia(author.token, {
      uri: PIXEL,
      mimeType: 'image/png',
    });
    // As of a video that was cut: the whole one is there for another day.
    const uncut = await uploadMedia(author.token, { uri: PIXEL, mimeType: 'image/png' });
    server.app.db.run('UPDATE moments SET source_id = ? WHERE id = ?', uncut.media_id, post.id);
    const sent = { username: 'sara', kind: 'image', media_id, media_secret } as const;
    const { message } = await social.dmSend(author.token, sent);
    await social.visualReport(reader.token, post.id, 'child_safety', '', []);
    await social.reportMessage(reader.token, 'dm', message.id, 'child_safety', '', []);
    const { reports } = await social.adminReports(boss.token, 'open');
    const about = reports.filter(({ target }) => target === 'rolf');
    for (const { id } of about) await social.adminResolve(boss.token, id, 'dismissed');

    const other = await newAdmin('Tom');
    for (const { id, content_kind } of about) {
      await social.adminEscalateCsae(other.token, id);
      const files = content_kind === 'chat' ? [media_id] : [photo.media_id, uncut.media_id];
      const saved = files.map((file) => `${file}.png`);
      const folder = join(server.app.settings.data, 'incidents', id);
      expect(readdirSync(folder).sort()).toEqual([...saved, 'report.json'].sort());
      for (const name of saved) expect(PIXEL_BYTES.equals(readFileSync(join(folder, name)))).toBe(true);
    }
    expect(about).toHaveLength(2);
    expect(server.app.media.byId(photo.media_id)).toBeUndefined();
  });

  test('as far as it is on the disk, unless the disk takes nothing', async () => {
    const [author, reader] = await friends('Hanna', 'Ivo');
    const upload = async ({ token }: SessionReply) =>
      (await uploadMedia(token, { uri: PIXEL, mimeType: 'image/png' })).media_id;
    const [photo, uncut, still] = [await upload(author), await upload(author), await upload(author)];
    const shot = await upload(reader);
    const post = await social.createVisualPost(author.token, { media_kind: 'image', media_ref: photo });
    const { db, media, settings } = server.app;
    db.run('UPDATE moments SET source_id = ? WHERE id = ?', uncut, post.id);
    db.run('UPDATE media SET poster_id = ? WHERE id = ?', still, uncut);
    rmSync(media.path({ id: photo }));
    const report = () => social.visualReport(reader.token, post.id, 'child_safety', '', [shot]);

    const folder = join(settings.data, 'reports');
    rmSync(folder, { recursive: true, force: true });
    writeFileSync(folder, '');
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    await expect(report()).rejects.toThrow();
    log.mockRestore();
    rmSync(folder);

    await report();
    const { id } = (await reportAbout('hanna')).report;
    expect(readdirSync(join(folder, id)).sort()).toEqual([uncut, still].sort());
    // One is lost altogether, of the other the post still has its own.
    for (const path of [join(folder, id), media.path({ id: still }), media.path({ id: shot })])
      rmSync(path, { recursive: true });
    await social.adminEscalateCsae(boss.token, id);
    expect(readdirSync(join(settings.data, 'incidents', id)).sort()).toEqual(
      [`${uncut}.png`, 'report.json'].sort(),
    );
  });

  test('when its author deletes their account, and it can still be escalated', async () => {
    const [author, reader] = await friends('Anton', 'Berta');
    const { media_id } = await uploadMedia(author.token, { uri: PIXEL, mimeType: 'image/png' });
    const post = await social.createVisualPost(author.token, { media_kind: 'image', media_ref: media_id });
    await social.visualReport(reader.token, post.id, 'child_safety', '', []);
    deleteAccount(server.app, author.user.user_id);
    const { report, detail } = await reportAbout('anton');
    // Nothing is offered against whoever bears the name by now.
    expect([report.target_is_account, detail.target.user_id]).toEqual([true, undefined]);
    await social.adminEscalateCsae(boss.token, report.id);
    const folder = join(server.app.settings.data, 'incidents', report.id);
    expect(readdirSync(folder).sort()).toEqual([`${media_id}.png`, 'report.json'].sort());
  });
});

test('nobody gets out of a report by blocking whoever writes it, nor by going private', async () => {
  const [author, reader] = await friends('Lars', 'Mona');
  const { media_id } = await uploadMedia(author.token, { uri: PIXEL, mimeType: 'image/png' });
  const post = await social.createVisualPost(author.token, { media_kind: 'image', media_ref: media_id });
  const comment = await social.visualComment(author.token, post.id, 'ugly');
  await social.blockUser(author.token, reader.user, true);
  await social.setPrivacy(author.token, true);
  await social.visualReport(reader.token, post.id, 'child_safety', 'post', []);
  await social.reportComment(reader.token, 'comment_moment', comment.id, 'child_safety', 'comment', []);
  const { reports } = await social.adminReports(boss.token, 'open');
  expect(reports.filter(({ target }) => target === 'lars')).toHaveLength(2);
});

describe('a report that is sent again', () => {
  const publish = async ({ token }: SessionReply) => {
    const { media_id } = await uploadMedia(token, { uri: PIXEL, mimeType: 'image/png' });
    return social.createVisualPost(token, { media_kind: 'image', media_ref: media_id });
  };
  const reportsBy = (reporter: string) =>
    server.app.db.all(
      `SELECT reports.kind, target, detail, report_files.id AS file FROM reports
         LEFT JOIN report_files ON report_id = reports.id WHERE reporter = ? ORDER BY created_at`,
      reporter,
    );

  test('is taken when its post has been deleted meanwhile', async () => {
    const [author, reader] = await friends('Dora', 'Emil');
    const { id, media_id } = await publish(author);
    const report = (detail: string) =>
      social.visualReport(reader.token, id, 'child_safety', detail, [], 'report-1');
    await report('look');
    await social.deleteVisualPost(author.token, id);
    await report('look closer');
    expect(reportsBy('emil')).toEqual([
      { kind: 'moment', target: 'dora', detail: 'look closer', file: media_id },
    ]);
  });

  test('is about the author of a post that was deleted before the first try', async () => {
    const [author, reader] = await friends('Ines', 'Juri');
    const { id } = await publish(author);
    await social.deleteVisualPost(author.token, id);
    const target = { postId: id, kind: 'moment', person: author.user };
    for (const words of ['look', 'look closer'])
      await sendReport(reader.token, target, 'child_safety', words, [], 'report-1');
    expect(reportsBy('juri')).toEqual([{ kind: 'user', target: 'ines', detail: 'look closer', file: null }]);
    expect((await reportAbout('ines')).detail.content?.text).toMatch(/has been deleted/);
  });

  test('stays about the same post or person', async () => {
    const [author, reader] = await friends('Fred', 'Gina');
    const bystander = await server.newAccount('Hugo');
    const [post, other] = [await publish(author), await publish(bystander)];
    const reportPost = (id: string) =>
      social.visualReport(reader.token, id, 'child_safety', '', [], 'report-1');
    const reportPerson = (username: string, clientId: string) =>
      social.reportUser(reader.token, { username }, 'child_safety', '', [], clientId);
    await reportPost(post.id);
    await reportPerson('fred', 'report-2');
    for (const swapped of [
      () => reportPost(other.id),
      () => reportPerson('fred', 'report-1'),
      () => reportPerson('hugo', 'report-2'),
    ]) {
      await expect(swapped()).rejects.toThrow(/about something else/);
    }
    expect(reportsBy('gina')).toEqual([
      { kind: 'moment', target: 'fred', detail: '', file: post.media_id },
      { kind: 'user', target: 'fred', detail: '', file: null },
    ]);
  });
});

test('one person who floods the lists hides nobody else', async () => {
  const [loud, quiet] = await friends('Quentin', 'Rosa');
  await social.reportUser(quiet.token, { username: 'quentin' }, 'child_safety', 'help', []);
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
  await social.reportUser(victim.token, { username: 'sven' }, 'child_safety', 'it was him', []);
  const { report } = await reportAbout('sven');
  const { reports } = await social.adminReports(suspect.token, 'open');
  expect(reports.filter(({ target }) => target === 'sven')).toEqual([]);
  const [all, others] = await Promise.all([boss, suspect].map(({ token }) => social.adminCounts(token)));
  expect(all!.reports - others!.reports).toBe(1);
  expect((await social.adminUser(suspect.token, { username: 'sven' })).reports_against).toBe(0);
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

test('who made a group, left and was added again can be muted like anybody', async () => {
  const [maker, member] = await friends('Vera', 'Will');
  const { group } = await social.groupCreate(maker.token, 'Us', [member.user.user_id]);
  const mute = () => social.groupMute(member.token, group.group_id, maker.user.user_id, 3600);
  await social.groupAdmin(maker.token, group.group_id, member.user.user_id);
  await expect(mute()).rejects.toThrow(/who created the group/);
  await social.groupLeave(maker.token, group.group_id);
  await social.groupAdd(member.token, group.group_id, [maker.user.user_id]);
  await mute();
  await expect(social.groupSend(maker.token, group.group_id, 'ha')).rejects.toThrow(/muted you/);
  const { messages } = await social.groupOpen(maker.token, group.group_id);
  const react = (emoji: string) => social.groupReact(maker.token, group.group_id, messages[0]!.id, emoji);
  await expect(react('you can not stop me')).rejects.toThrow();
});

test('nobody can sign up under a name that speaks for the app', async () => {
  const client = new AuthClient(server.address);
  for (const name of ['kivo', 'Support']) expect(await client.usernameAvailable(name)).toBe(false);
  const { token } = await server.newAccount('Xenia');
  await expect(client.usernameChange(token, 'moderator')).rejects.toThrow('That username is taken');
  // Who has had it since before keeps it.
  server.app.db.run("UPDATE accounts SET username = 'help' WHERE username = 'xenia'");
  expect(await client.usernameChange(token, 'help')).toEqual({ username: 'help' });
});

test('an account tries ten thousand phone numbers a day, and the same ones as often as it likes', async () => {
  const { token } = await server.newAccount('Yuri');
  const numbers = (from: number, count: number) =>
    Array.from({ length: count }, (_, index) => `+91 ${9_000_000_000 + from + index}`);
  for (let time = 0; time < 2; time += 1) await social.connectContacts(token, numbers(0, 9_990));
  await social.connectContacts(token, numbers(9_990, 10));
  await expect(social.connectContacts(token, numbers(10_000, 1))).rejects.toThrow(/Try again tomorrow/);
  server.app.db.run('UPDATE tried_numbers SET tried_at = tried_at - 86401');
  await social.connectContacts(token, numbers(10_000, 1));
});

test('liking and unliking a post again and again tells its author once', async () => {
  const [author, fan] = await friends('Zoe', 'Adam');
  const photo = await uploadMedia(author.token, { uri: PIXEL, mimeType: 'image/png' });
  const post = await social.createVisualPost(author.token, {
    media_kind: 'image',
    media_ref: photo.media_id,
  });
  const told = () =>
    server.app.db.all(
      `SELECT id FROM events WHERE account_id = ? AND json_extract(body, '$.kind') = 'visual_like'`,
      author.user.user_id,
    );
  for (const on of [true, false, true, false, true]) await social.likeVisualPost(fan.token, post.id, on);
  expect(told()).toHaveLength(1);
  const { notifications } = await social.notifications(author.token);
  expect(notifications.filter(({ kind }) => kind === 'visual_like')).toHaveLength(1);
});
