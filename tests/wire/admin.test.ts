import { beforeAll, describe, expect, test } from 'vitest';
import type { AdminPost } from '#/contract/admin';
import type { Named } from '#/contract/user';
import { social } from '#/social';
import { AuthClient } from '#/authClient';
import type { SessionReply } from '#/contract/auth';
import type { ReportReason } from '#/contract/reports';
import { uploadMedia } from '#/media';
import { deleteAccount } from '../../server/people/standing';
import { PASSWORD } from '../server';
import { withServer } from './server';
import './xhr';

const PIXEL =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==';

const server = withServer();
let boss: SessionReply;
let rude: SessionReply;
let calm: SessionReply;

beforeAll(async () => {
  [boss, rude, calm] = (await Promise.all(
    ['Boss', 'Rude', 'Calm'].map((name) => server.newAccount(name)),
  )) as [SessionReply, SessionReply, SessionReply];
  server.app.db.run('UPDATE accounts SET is_admin = 1 WHERE id = ?', boss.user.user_id);
});

test('only administrators see the queue, and a child-safety report comes first', async () => {
  const shot = (await uploadMedia(calm.token, { uri: PIXEL, mimeType: 'image/png' })).media_id;
  const about = (reason: ReportReason, shots: string[], clientId?: string) =>
    social.reportUser(calm.token, { username: 'rude' }, reason, 'every day', shots, clientId);
  await expect(about('spam_or_scam', [])).rejects.toThrow('Add at least one screenshot');
  await about('child_safety', []);
  // Another reason the second time, as when the first reply was lost.
  await about('something_else', [shot], 'c0ffee');
  await about('spam_or_scam', [shot], 'c0ffee');

  await expect(social.adminReports(calm.token, 'open')).rejects.toThrow('Only administrators can do that');
  const { reports } = await social.adminReports(boss.token, 'open');
  expect(reports.map(({ reason, target, reporter }) => [reason, target, reporter])).toEqual([
    ['child_safety', 'rude', 'calm'],
    ['spam_or_scam', 'rude', 'calm'],
  ]);
  expect(await social.adminReportDetail(boss.token, reports[1]!.id)).toMatchObject({
    content: { kind: 'user' },
    target: { username: 'rude', banned: false, restricted: null, other_reports: 1 },
    shots: [shot],
  });

  await social.adminResolve(boss.token, reports[1]!.id, 'dismissed');
  expect((await social.adminReports(boss.token, 'open')).reports).toHaveLength(1);
  await about('hate_speech_or_symbols', [shot], 'c0ffee');
  expect((await social.adminReports(boss.token, 'open')).reports[1]).toMatchObject({
    id: reports[1]!.id,
    reason: 'hate_speech_or_symbols',
  });
});

test('child safety comes before all others, and nobody hides it behind many reports of their own', async () => {
  const [many, once] = [await server.newAccount('Many'), await server.newAccount('Once')];
  await server.newAccount('Blamed');
  const shot = (await uploadMedia(many.token, { uri: PIXEL, mimeType: 'image/png' })).media_id;
  async function report({ token }: SessionReply, reason: ReportReason, times = 1): Promise<void> {
    const shots = reason === 'child_safety' ? [] : [shot];
    for (let time = 0; time < times; time += 1) {
      await social.reportUser(token, { username: 'blamed' }, reason, '', shots);
    }
  }
  const queue = async () => (await social.adminReports(boss.token, 'open')).reports;

  await report(many, 'child_safety');
  await report(many, 'spam_or_scam', 51);
  expect((await queue())[0]).toMatchObject({ reporter: 'many', child_safety: true });
  await report(once, 'child_safety');
  await report(many, 'child_safety', 51);
  const found = await queue();
  const urgent = found.filter((row) => row.child_safety);
  expect(found.slice(0, urgent.length)).toEqual(urgent);
  // After as many of the others' as anybody may put before it.
  expect(urgent.findIndex(({ reporter }) => reporter === 'once')).toBe(50);
  expect(urgent.at(-1)).toMatchObject({ reporter: 'many' });
});

test('long texts fill neither a report nor the queue, and push nobody else out of it', async () => {
  const { db } = server.app;
  const [wordy, brief, blamed] = [
    await server.newAccount('Wordy'),
    await server.newAccount('Brief'),
    await server.newAccount('Talker'),
  ];
  const media_ref = (await uploadMedia(blamed.token, { uri: PIXEL, mimeType: 'image/png' })).media_id;
  const foreign = (await uploadMedia(wordy.token, { uri: PIXEL, mimeType: 'image/png' })).media_id;
  const { id } = await social.createVisualPost(blamed.token, { media_kind: 'image', media_ref });
  const overlays = [
    ...Array<object>(90).fill({ type: 'text', text: 'x'.repeat(10_000) }),
    { type: 'voice', media_id: foreign },
  ];
  db.run('UPDATE moments SET edit = ? WHERE id = ?', JSON.stringify({ overlays }), id);
  await social.visualReport(brief.token, id, 'child_safety', '', []);
  const stored = db.get<{ id: string; item: string }>(
    'SELECT id, item FROM reports WHERE content_id = ?',
    id,
  )!;
  const { text, more_media } = JSON.parse(stored.item) as { text: string; more_media: string[] };
  expect([text.length, more_media]).toEqual([20_000, [media_ref]]);

  const { user } = wordy;
  const more = `INSERT INTO reports (id, kind, content_id, target_id, target, target_name, reporter_id, reporter, reason,
      detail, shots, snapshot, created_at)
    SELECT reports.id || value, 'chat', content_id, target_id, target, target_name, ?, 'wordy', reason, ?, shots, ?, created_at + value
    FROM reports, json_each(?) WHERE reports.id = ?`;
  const numbers = JSON.stringify(Array.from({ length: 400 }, (_, number) => number));
  db.run(more, user.user_id, 'x'.repeat(4000), 'x'.repeat(10_000), numbers, stored.id);
  const { reports } = await social.adminReports(boss.token, 'open');
  expect(JSON.stringify(reports).length).toBeLessThan(2_500_000);
  const senders = reports.map(({ reporter }) => reporter);
  expect(senders.filter((sender) => sender === 'wordy').length).toBeGreaterThan(100);
  expect(senders.indexOf('brief')).toBeLessThan(20);
});

test('a report keeps its words and screenshots, and names people as they are called now', async () => {
  const [loud, shy] = [await server.newAccount('Loud'), await server.newAccount('Shy')];
  await social.follow(shy.token, { username: 'loud' }, true);
  const { message } = await social.dmSend(loud.token, { username: 'shy', text: 'you fool' });
  const taken = await social.dmSend(loud.token, { username: 'shy', text: 'worse' });
  const shot = (await uploadMedia(shy.token, { uri: PIXEL, mimeType: 'image/png' })).media_id;
  await social.dmUnsend(loud.token, taken.message.id);
  for (const id of [message.id, taken.message.id]) {
    await social.reportMessage(shy.token, 'group', id, 'bullying_or_harassment', '', [shot]);
  }
  await social.dmUnsend(loud.token, message.id);
  server.app.db.run("UPDATE accounts SET username = 'quiet' WHERE username = 'loud'");
  deleteAccount(server.app, shy.user.user_id);

  const { reports } = await social.adminReports(boss.token, 'open');
  const about = reports.filter(({ reporter }) => reporter === 'shy');
  expect(about.map(({ target }) => target)).toEqual(['quiet', 'quiet']);
  // A report that was opened before still has the old name, which a newcomer took.
  const { user } = await server.newAccount('Newcomer');
  server.app.db.run("UPDATE accounts SET username = 'loud' WHERE id = ?", user.user_id);
  await social.adminRestrict(boss.token, { username: 'loud' }, 1, 'Insults', about[0]!.id);
  const restricted = async (whom: Named) =>
    (await social.adminUser(boss.token, whom)).user.restricted !== null;
  const reported = { username: 'loud', user_id: loud.user.user_id };
  expect([await restricted(reported), await restricted({ username: 'loud' })]).toEqual([true, false]);
  await social.adminLiftRestriction(boss.token, reported);
  expect(await restricted(reported)).toBe(false);
  const details = await Promise.all(about.map(({ id }) => social.adminReportDetail(boss.token, id)));
  expect(details.map(({ content }) => content?.text).sort()).toEqual(['', 'you fool']);
  expect(server.app.media.byId(details[0]!.shots[0]!)).toMatchObject({ id: shot, kind: 'image' });
});

test('a time-out stops what others see and nothing else, until it is lifted', async () => {
  await social.adminRestrict(boss.token, { username: 'rude' }, 0.5, 'Rest');
  for (const written of [
    social.follow(rude.token, { username: 'calm' }, true),
    social.setNickname(rude.token, { username: 'calm' }, 'What I think of you'),
    social.dmSetTheme(rude.token, 'their-chat', 'sunset'),
    social.groupLook(rude.token, 'their-group', 'sunset', 'default'),
  ]) {
    await expect(written).rejects.toThrow('Your account is on a time-out right now.');
  }
  expect(await social.profile(rude.token, { username: 'calm' })).toMatchObject({ username: 'calm' });
  const client = new AuthClient(server.address);
  expect((await client.session(rude.token)).user.restriction).toMatchObject({ reason: 'Rest' });
  // An app that has just begun to listen is told, too.
  const headers = { 'X-Auth-Token': rude.token };
  const first = await fetch(`${server.address}/poll?after=-1`, { headers });
  expect(await first.json()).toMatchObject({ events: [{ type: 'restricted', reason: 'Rest' }] });
  // However long it is, its end is a date.
  await social.adminRestrict(boss.token, { username: 'rude' }, 1e300, 'Rest');
  expect((await client.session(rude.token)).user.restriction?.until).toBe(253_402_300_799);
  await social.adminLiftRestriction(boss.token, { username: 'rude' });
  await social.follow(rude.token, { username: 'calm' }, true);
});

test('nobody overrules without knowing what a colleague has decided meanwhile', async () => {
  const other = await server.newAccount('Other');
  server.app.db.run('UPDATE accounts SET is_admin = 1 WHERE id = ?', other.user.user_id);
  const wild = { username: (await server.newAccount('Wild')).user.username };
  const standing = async () => (await social.adminUser(boss.token, wild)).user;
  const before = await standing();
  await social.adminRestrict(boss.token, wild, 168, 'Insults', null, before);
  const week = await standing();
  for (const late of [
    social.adminRestrict(other.token, wild, 24, 'Insults', null, before),
    social.adminLiftRestriction(other.token, wild, before),
    social.adminSuspend(other.token, wild, 'Insults', true, null, before),
  ]) {
    await expect(late).rejects.toThrow(/acted on this account meanwhile/);
  }
  expect(await standing()).toEqual(week);
  // Somebody whose answer was lost may repeat their own measure, and a colleague who has looked again may end it.
  await social.adminRestrict(boss.token, wild, 168, 'Insults', null, before);
  await social.adminLiftRestriction(other.token, wild, await standing());
  expect(await standing()).toEqual(before);
});

test('a suspended account is out everywhere, and back when the suspension ends', async () => {
  const client = new AuthClient(server.address);
  const poll = (after: number) =>
    server.app.events.wait({
      userId: rude.user.user_id,
      page: '',
      after,
      ms: 0,
      signal: new AbortController().signal,
    });
  const { cursor } = await poll(-1);
  const reported = async () => {
    const { reports } = await social.adminReports(boss.token, 'open');
    return reports.filter(({ target }) => target === 'rude');
  };
  const reports = await reported();
  // What a colleague has dismissed meanwhile is on record as what came of it in the end.
  const settled = reports.find(({ reason }) => reason !== 'child_safety');
  await social.adminResolve(boss.token, settled!.id, 'dismissed');
  for (const { id } of reports)
    await social.adminSuspend(boss.token, { username: 'rude' }, 'Insults', true, id);
  // Another administrator still had it open.
  await expect(social.adminResolve(boss.token, settled!.id, 'dismissed')).rejects.toThrow(
    /dealt with already/,
  );
  expect((await social.adminReports(boss.token, 'dismissed')).reports).toEqual([]);
  // That one can still be escalated.
  expect(await reported()).toMatchObject([{ reason: 'child_safety', target_banned: true }]);
  await expect(client.session(rude.token)).rejects.toThrow('SUSPENDED|Insults');
  await expect(client.login('rude', PASSWORD)).rejects.toThrow('This account has been suspended.');
  expect(await social.profile(calm.token, { username: 'rude' })).toEqual({ unavailable: true });
  expect((await social.adminUsers(boss.token, '', 'suspended', 0)).users).toMatchObject([
    { username: 'rude' },
  ]);
  await social.adminSuspend(boss.token, { username: 'rude' }, '', false);
  expect((await client.session(rude.token)).user.username).toBe('rude');
  // A phone that was asleep meanwhile would show the wall until it is closed.
  expect((await poll(cursor)).events).toEqual([]);
});

describe('in the list of what somebody posted administrators', () => {
  const words = { type: 'text', color: '#fff', font: 'default', align: 'center', bg: null } as const;
  const upload = async ({ token }: SessionReply) =>
    (await uploadMedia(token, { uri: PIXEL, mimeType: 'image/png' })).media_id;
  /** Answers the id of its picture. */
  async function tell(by: SessionReply, text: string): Promise<string> {
    const media_id = await upload(by);
    await social.createStory(by.token, { media_id, kind: 'image', overlays: [{ ...words, text }] });
    return media_id;
  }
  const captions = (posts: AdminPost[]) => posts.map(({ caption }) => caption);

  test('read what is written on stories and Moments', async () => {
    const teller = await server.newAccount('Teller');
    await tell(teller, 'call me');
    await social.createVisualPost(teller.token, {
      ...{ media_kind: 'image', media_ref: await upload(teller), caption: 'Look' },
      edit: { overlays: [{ ...words, text: 'write to me' }] },
    });
    const { moments, stories } = await social.adminUser(boss.token, { username: 'teller' });
    expect([captions(moments), captions(stories)]).toEqual([['Look\nwrite to me'], ['call me']]);
  });

  test.each(['its copy', 'the story'])('remove a deleted story from highlights, by %s', async (named) => {
    const username = named === 'its copy' ? 'keeper' : 'holder';
    const keeper = await server.newAccount(username);
    const media = await tell(keeper, 'old');
    const [story] = (await social.storyOfUser(keeper.token, { username })).group!.items;
    for (const name of ['One', 'Two'])
      await social.createHighlight(keeper.token, { name, story_id: story!.id });
    await social.deleteStory(keeper.token, story!.id);
    await tell(keeper, 'new');
    const stories = async () => (await social.adminUser(boss.token, { username })).stories;
    expect(captions(await stories())).toEqual(['new', 'old', 'old']);
    const copy = (await stories())[1]!.id;
    await social.adminTakedown(boss.token, 'story', named === 'its copy' ? copy : story!.id);
    expect(captions(await stories())).toEqual(['new']);
    expect((await social.listHighlights(calm.token, { username })).highlights).toEqual([]);
    expect(server.app.media.byId(media)).toBeUndefined();
  });
});

test('a support message is answered once and its author is told', async () => {
  // Each a second time, as when a reply was lost; whoever writes the same anew has sent another one.
  const write = (clientId: string) => social.supportCreate(calm.token, 'Where are my drafts?', [], clientId);
  for (const id of ['1st', '1st', '2nd']) await write(id);
  const [ticket, other, ...more] = (await social.adminSupport(boss.token, 'pending')).tickets;
  expect(more).toEqual([]);
  await social.adminSupportDelete(boss.token, other!.id);
  const answer = () =>
    social.adminSupportReply(boss.token, ticket!.id, 'Drafts are kept until you leave the page.');
  await answer();
  await answer();
  await expect(social.adminSupportReply(boss.token, ticket!.id, 'Again.')).rejects.toThrow(
    /answered already/,
  );
  expect((await social.supportMine(calm.token)).tickets).toMatchObject([
    { status: 'sent', reply: /Drafts/ },
    // The one that the team has removed from its list.
    { status: 'pending', reply: '' },
  ]);
  const { notifications } = await social.notifications(calm.token);
  expect(notifications[0]).toMatchObject({ kind: 'support_reply', actor: { username: '', name: 'Kivo' } });
  expect(notifications.filter(({ kind }) => kind === 'support_reply')).toHaveLength(1);

  // What is added after a lost answer waits anew, whether the team has answered or removed the message meanwhile.
  const pending = async () =>
    (await social.adminSupport(boss.token, 'pending')).tickets.map(({ text }) => text);
  for (const id of ['1st', '2nd']) await write(id);
  expect(await pending()).toEqual([]);
  for (const id of ['1st', '2nd']) await social.supportCreate(calm.token, `And my notes? ${id}`, [], id);
  expect((await pending()).sort()).toEqual(['And my notes? 1st', 'And my notes? 2nd']);
});

test('an account goes with its password or, where a second factor is on, with a code', async () => {
  const leaver = await server.newAccount('Leaver');
  const client = new AuthClient(server.address);
  await expect(social.deleteAccount(leaver.token, { password: 'wrong-password' })).rejects.toThrow(
    /password/,
  );
  await client.twofaEmailSetup(leaver.token, 'leaver@example.com');
  await client.twofaEmailEnable(leaver.token, server.codeFor('leaver@example.com'), 'leaver@example.com');
  expect(await social.deleteOptions(leaver.token)).toEqual({ methods: ['email'] });
  await expect(social.deleteAccount(leaver.token, { password: PASSWORD })).rejects.toThrow();
  await social.deleteSendCode(leaver.token, 'email');
  const byCode = (code: string) => social.deleteAccount(leaver.token, { method: 'email', code });
  for (let tries = 0; tries < 5; tries += 1) await expect(byCode('wrong')).rejects.toThrow(/isn't right/);
  await expect(byCode(server.codeFor('leaver@example.com'))).rejects.toThrow(/Too many wrong codes/);
  await social.deleteSendCode(leaver.token, 'email');
  await byCode(server.codeFor('leaver@example.com'));
  await expect(client.session(leaver.token)).rejects.toThrow(/expired/);
  expect(await client.usernameAvailable('leaver')).toBe(true);
});
