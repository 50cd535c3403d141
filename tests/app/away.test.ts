import type { Locator, Page, Route } from '@playwright/test';
import { message } from './calls';
import { befriend, expect, test, type Person } from './fixtures';
import { chatOn, nextChoice, notificationsOn } from './screens';
import { LONG, postStory, uploadSample } from './storyKit';
import { atRest } from './touch';

// A tapped banner leads elsewhere. What was open closes, and whatever shows from then on can be used.

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last();
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true }).last();
const act = (page: Page, name: string | RegExp) => button(page, name).click();
// The app's own tabs stand below all pages; one that is just being left may have some of the same name.
const chooseTab = (page: Page, name: string | RegExp) =>
  page.getByRole('tab', { name }).last().press('Enter');
async function fromMessages(page: Page, ...names: (string | RegExp)[]) {
  await chooseTab(page, /^Messages/);
  for (const name of names) await act(page, name);
}
async function fromSettings(page: Page, ...names: (string | RegExp)[]) {
  await chooseTab(page, 'Profile');
  for (const name of ['Settings', ...names]) await act(page, name);
}

const GROUP = /^Hikers .*·/;
const BEN = [/^Ben .*·/, /^Ben @ben|^Ben Active/] as const;

/** The way to what is open, and a part of it. */
const PLACES: [name: string, open: (page: Page) => Promise<void>, part: (page: Page) => Locator][] = [
  ['a group', (page) => fromMessages(page, GROUP), (page) => button(page, 'Group menu')],
  [
    'people to add to a group',
    (page) => fromMessages(page, GROUP, 'Group menu', 'Group info', 'Add people'),
    (page) => heading(page, 'Add people'),
  ],
  ['a new group', (page) => fromMessages(page, 'New group'), (page) => heading(page, 'New group')],
  [
    'a new note',
    (page) => fromMessages(page, 'Your note, new'),
    (page) => page.getByRole('textbox', { name: 'Note' }),
  ],
  [
    'a note',
    (page) => fromMessages(page, "Ben's note: Soup?"),
    (page) => page.getByRole('textbox', { name: 'Reply' }),
  ],
  ['a chat', (page) => fromMessages(page, BEN[0]), chatOn],
  [
    'a list of followers',
    (page) => fromMessages(page, ...BEN, /followers$/),
    (page) => heading(page, 'Followers'),
  ],
  [
    'a report',
    (page) => fromMessages(page, ...BEN, 'More about Ben', 'Report'),
    (page) => heading(page, 'Report Ben'),
  ],
  [
    'a page of the settings',
    (page) => fromSettings(page, 'Blocked accounts'),
    (page) => heading(page, 'Blocked accounts'),
  ],
  [
    'a menu in a playlist',
    (page) => fromSettings(page, 'Playlists', /^Evening/, 'Playlist menu'),
    (page) => button(page, /^Rename/),
  ],
  [
    'a new profile photo',
    async (page) => {
      await chooseTab(page, 'Profile');
      await act(page, 'Change profile photo');
    },
    (page) => heading(page, 'Profile photo'),
  ],
  [
    'a voice in the notifications',
    async (page) => {
      await act(page, /^Notifications/);
      await atRest(notificationsOn(page));
      await act(page, /ben liked your voice post/);
    },
    (page) => page.getByRole('dialog').getByText('ada Rain'),
  ],
  ['comments', (page) => act(page, 'Comments'), (page) => heading(page, 'Comments')],
];

/** What is told by a friend, or by somebody new, and a part of what a tap on it shows. */
const BANNERS: [
  text: string,
  tell: (friend: Person, stranger: Person, me: Person, voice: string) => Promise<unknown>,
  part: (page: Page) => Locator,
][] = [
  ['Sent a message', (friend, _, me) => friend.call('/dm/send', message(me, 'Look')), chatOn],
  [
    'started following you',
    (_, stranger, { user: { username } }) => stranger.call('/follow', { username, on: true }),
    (page) => button(page, 'Message'),
  ],
  [
    'liked your voice post',
    (_, stranger, __, post_id) => stranger.call('/like', { post_id, on: true }),
    (page) => page.getByRole('dialog').getByText('ada Rain'),
  ],
];

for (const [place, open, opened] of PLACES) {
  test(`each banner leads away from ${place}, and nothing dead stays behind`, async ({
    newPerson,
    signIn,
  }) => {
    const [ada, ben, cleo] = [await newPerson('Ada'), await newPerson('Ben'), await newPerson('Cleo')];
    for (const other of [ben, cleo]) await befriend(ada, other);
    const stranger = await newPerson('Dora');
    await ada.call('/groups/create', { name: 'Hikers', user_ids: [ben.user.user_id] });
    const note = { kind: 'text', text: 'Soup?', media_id: null, duration_s: 0, bg: '', font: null } as const;
    await ben.call('/notes/set', note);
    const voice = { caption: 'Rain', topic: '', duration_s: 0, audio_ref: null };
    const { id } = await ada.call('/posts/create', voice);
    await ben.call('/like', { post_id: id, on: true });
    await ada.call('/playlists/create', { name: 'Evening', post_id: id });
    const { page } = await signIn(ada);
    const home = page.getByRole('tab', { name: 'Home' });
    for (const [text, tell, part] of BANNERS) {
      await test.step(text, async () => {
        await open(page);
        await atRest(opened(page));
        await tell(cleo, stranger, ada, id);
        await act(page, new RegExp(`^(Cleo|Dora) ${text}$`));
        await atRest(part(page));
        await expect.poll(() => deadParts(page), text).toEqual([]);
        // Back, until the tabs are there.
        while (!(await home.isVisible())) {
          await page.keyboard.press('Escape');
          await expect.poll(() => deadParts(page), text).toEqual([]);
        }
        await home.press('Enter');
        await expect(home).toHaveAttribute('aria-selected', 'true');
      });
    }
  });
}

/** What a banner leads away from, and what shows that it is still there. */
const LEFT: [place: string, open: (page: Page) => Promise<void>, part: (page: Page) => Locator][] = [
  ['chat', (page) => fromMessages(page, BEN[0]), (page) => headingOf(page, 'Ben')],
  ['profile', (page) => fromMessages(page, ...BEN), (page) => headingOf(page, 'ben')],
  ['page', (page) => fromSettings(page, 'Blocked accounts'), (page) => headingOf(page, 'Blocked accounts')],
  [
    'photo',
    async (page) => {
      await chooseTab(page, 'Moments');
      await act(page, /^Open the photo/);
    },
    (page) => page.getByLabel('Photo', { exact: true }),
  ],
];
const headingOf = (page: Page, name: string) =>
  page.getByRole('heading', { name, exact: true, includeHidden: true });

for (const [place, open, part] of LEFT) {
  test(`the ${place} that a banner leads away from stays whole until the next chat is in place`, async ({
    newPerson,
    signIn,
    server,
  }) => {
    const [ada, ben, cleo] = [await newPerson('Ada'), await newPerson('Ben'), await newPerson('Cleo')];
    for (const other of [ben, cleo]) await befriend(ada, other);
    const { media_id } = await uploadSample(server, ben, 'pictures/desert.jpg');
    const photo = { media_kind: 'image', media_ref: media_id, duration_s: 0 } as const;
    await ben.call('/visual/create', { ...photo, caption: 'Sand', tags: [], edit: null });
    const { page } = await signIn(ada);
    await open(page);
    await atRest(part(page));
    const { x } = (await part(page).boundingBox())!;
    await cleo.call('/dm/send', message(ada, 'Look'));
    await atRest(button(page, 'Cleo Sent a message'));
    await page.clock.install();
    await page.clock.pauseAt(Date.now() + 60_000);
    await button(page, 'Cleo Sent a message').press('Enter');
    // Frame by frame.
    await expect
      .poll(async () => {
        await page.clock.runFor(16);
        return headingOf(page, 'Cleo').count();
      })
      .toBe(1);
    await page.clock.runFor(160);
    expect(await part(page).evaluateAll(([it]) => it?.getBoundingClientRect().x)).toBe(x);
    expect(await part(page).evaluateAll(opacityOf)).toBe(1);
    await page.clock.resume();
    await atRest(chatOn(page));
    await expect.poll(() => part(page).evaluateAll(opacityOf)).toBe(0);
  });
}

/** Runs in the browser. */
function opacityOf([it]: Element[]): number {
  let opacity = it ? 1 : 0;
  for (let at = it; at; at = at.parentElement!) opacity *= Number(getComputedStyle(at).opacity);
  return opacity;
}

type Field = [name: string | RegExp, open: (page: Page) => Promise<void>];
const TEXTS: Field[] = [
  ['Note', (page) => fromMessages(page, 'Your note, new')],
  ['Reply', (page) => fromMessages(page, "Ben's note: Soup?")],
  ['Group name', (page) => fromMessages(page, 'New group')],
  ['Message', (page) => fromMessages(page, GROUP)],
  ['Message', (page) => fromMessages(page, /^Cleo .*·/)],
  ['Describe the problem', (page) => fromSettings(page, 'Report a problem')],
  ['Bio', (page) => fromSettings(page, 'Edit profile')],
  [/^(Add a comment|Comment)/, (page) => act(page, 'Comments')],
];
const NAMES: Field[] = [
  ['Username', (page) => fromSettings(page, 'Edit profile')],
  [
    'Name of the feed',
    async (page) => {
      await chooseTab(page, 'Voices');
      await act(page, 'Make a new feed');
    },
  ],
  ['Nickname', (page) => fromMessages(page, ...BEN, 'More about Ben', 'Set nickname')],
  ['Group name', (page) => fromMessages(page, GROUP, 'Group menu', 'Group info')],
  ['New playlist name', (page) => fromSettings(page, 'Playlists')],
  ['Playlist name', (page) => fromSettings(page, 'Playlists', /^Evening/, 'Playlist menu', 'Rename')],
  [
    'New highlight name',
    async (page) => {
      for (const name of ['Your story', 'More', 'Add to highlight']) await act(page, name);
    },
  ],
];

for (const [what, fields] of [
  ['what was being written', TEXTS],
  ['a name that was being typed', NAMES],
] as const) {
  test(`${what} is there again, unless its author has closed it`, async ({ newPerson, signIn, server }) => {
    const [ada, ben, cleo] = [await newPerson('Ada'), await newPerson('Ben'), await newPerson('Cleo')];
    const dora = await newPerson('Dora');
    for (const other of [ben, cleo, dora]) await befriend(ada, other);
    await cleo.call('/dm/send', message(ada, 'Tea?'));
    await ada.call('/groups/create', { name: 'Hikers', user_ids: [ben.user.user_id] });
    const note = { kind: 'text', text: 'Soup?', media_id: null, duration_s: 0, bg: '', font: null } as const;
    await ben.call('/notes/set', note);
    const voice = { caption: 'Rain', topic: '', duration_s: 0, audio_ref: null };
    const { id: post_id } = await ben.call('/posts/create', voice);
    await ada.call('/playlists/create', { name: 'Evening', post_id });
    await postStory(server, ada, 'pictures/desert.jpg', { overlays: [LONG] });
    const { page } = await signIn(ada);
    // Its explanation shows once.
    await page.evaluate(() => localStorage.setItem('kivo.customFeedInfoSeen.voice', '1'));
    for (const [name, open] of fields) {
      await test.step(String(name), async () => {
        const field = page.getByRole('textbox', { name, exact: true });
        await open(page);
        await field.fill('nearly.done');
        await dora.call('/dm/send', message(ada, 'Look'));
        await act(page, 'Dora Sent a message');
        await atRest(chatOn(page));
        await page.keyboard.press('Escape');
        await open(page);
        await expect(field).toHaveValue('nearly.done');
        const home = page.getByRole('tab', { name: 'Home' });
        while (!(await home.isVisible())) await page.keyboard.press('Escape');
        if (name === 'Note') {
          await open(page);
          await expect(field).toHaveValue('');
          await page.keyboard.press('Escape');
        }
        await home.press('Enter');
      });
    }
  });
}

for (const [place, row] of [
  ['of two', BEN[0]],
  ['of many', GROUP],
] as const) {
  test(`a recording in a chat ${place} waits there for whoever was led away, and goes when its author does`, async ({
    newPerson,
    signIn,
  }) => {
    const [ada, ben, cleo] = [await newPerson('Ada'), await newPerson('Ben'), await newPerson('Cleo')];
    for (const other of [ben, cleo]) await befriend(ada, other);
    await ada.call('/groups/create', { name: 'Hikers', user_ids: [ben.user.user_id] });
    const { page } = await signIn(ada);
    const recording = page.getByRole('group', { name: 'Voice message' });
    await fromMessages(page, row);
    await act(page, 'Record a voice message');
    await expect(recording.getByText(/^0:0[1-9]/)).toBeVisible();
    await cleo.call('/dm/send', message(ada, 'Look'));
    await act(page, 'Cleo Sent a message');
    await atRest(chatOn(page));
    await expect(recording).toHaveCount(0);
    await page.keyboard.press('Escape');
    await fromMessages(page, row);
    await expect(recording.getByText(/^0:0[1-9]/)).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(recording).toHaveCount(0);
    await fromMessages(page, row);
    await expect(page.getByRole('textbox', { name: 'Message', exact: true })).toBeVisible();
  });
}

test('half a message outlasts its page, and no browser asks about it', async ({ friends }) => {
  const [{ page }] = await friends('Ada', 'Ben');
  await fromMessages(page, BEN[0]);
  const field = page.getByRole('textbox', { name: 'Message', exact: true });
  await field.fill('Nearly done');
  const stored = () => page.evaluate(() => JSON.stringify(localStorage));
  await expect.poll(stored).toContain('Nearly done');
  const questions: string[] = [];
  page.on('dialog', (question) => {
    questions.push(question.type());
    void question.accept();
  });
  await page.reload();
  await fromMessages(page, BEN[0]);
  await expect(field).toHaveValue('Nearly done');
  expect(questions).toEqual([]);
});

test('what was being written is there again after a notification for another account of the phone was tapped', async ({
  newPerson,
  signIn,
}) => {
  const [ada, ben, cleo] = [await newPerson('Ada'), await newPerson('Ben'), await newPerson('Cleo')];
  const bobby = await newPerson('Bobby');
  for (const other of [ada, bobby]) await befriend(other, ben);
  await befriend(ada, cleo);
  await ada.call('/groups/create', { name: 'Hikers', user_ids: [ben.user.user_id] });
  const { page } = await signIn(ada, { others: [bobby] });
  await page.addInitScript(keepNotifications);
  const isKnown = page.waitForResponse(
    (reply) => reply.url().endsWith('/push/register') && reply.request().postData()!.includes(bobby.token),
  );
  await page.reload();
  await isKnown;
  const tapNotificationFor = async (person: Person) => {
    const chat = page.getByRole('heading', { name: 'Ben', exact: true });
    await ben.call('/dm/send', message(person, 'Look'));
    await page.waitForFunction(() => (window as unknown as Notified).notified.length > 0);
    await page.evaluate(() => (window as unknown as Notified).notified.splice(0)[0]!.onclick());
    await atRest(chat.last());
    await nextChoice(page);
  };
  for (const [name, open] of TEXTS.filter(([each]) => each === 'Note' || each === 'Message')) {
    await test.step(String(name), async () => {
      const field = page.getByRole('textbox', { name, exact: true });
      await open(page);
      await field.fill('Nearly done');
      await tapNotificationFor(bobby);
      await tapNotificationFor(ada);
      await page.keyboard.press('Escape');
      await open(page);
      await expect(field).toHaveValue('Nearly done');
      const home = page.getByRole('tab', { name: 'Home' });
      while (!(await home.isVisible())) await page.keyboard.press('Escape');
    });
  }
});

interface Notified {
  notified: { onclick: () => void }[];
}

/** Runs in the browser, which shows no notifications here: the test taps them. */
function keepNotifications(): void {
  const notified: object[] = [];
  class Kept {
    static permission = 'granted';
    static requestPermission = async () => 'granted';
    constructor() {
      notified.push(this);
    }
    close() {}
  }
  Object.assign(window, { Notification: Kept, notified });
}

test('what a lost answer left open is there once, with its last words, also when a banner led away between', async ({
  newPerson,
  signIn,
  server,
}) => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  await befriend(ada, ben);
  const { id: story_id } = await postStory(server, ben, 'pictures/desert.jpg', { overlays: [LONG] });
  const voice = { caption: 'Rain', topic: '', duration_s: 0, audio_ref: null };
  const { id: post_id } = await ada.call('/posts/create', voice);
  await ben.call('/like', { post_id, on: true });
  await postStory(server, ada, 'pictures/desert.jpg', { overlays: [LONG] });
  const { page } = await signIn(ada);
  const fields: [
    name: string | RegExp,
    open: () => Promise<void>,
    send: () => Promise<void>,
    path: string,
    there: () => Promise<string[]>,
  ][] = [
    [
      'Group name',
      () => fromMessages(page, 'New group'),
      async () => {
        const person = page.getByRole('checkbox', { name: 'Ben' });
        if (!(await person.isChecked())) await person.click();
        await act(page, 'Create');
      },
      '/groups/create',
      async () => (await ben.call('/groups/list', {})).groups.map(({ name }) => name),
    ],
    [
      'Describe the problem',
      () => fromSettings(page, 'Report a problem'),
      () => act(page, 'Send'),
      '/support/create',
      async () => (await ada.call('/support/mine', {})).tickets.map(({ text }) => text),
    ],
    [
      'Say something…',
      () => act(page, 'Ben'),
      () => act(page, 'Send'),
      '/stories/comment',
      async () => (await ben.call('/stories/comments', { story_id })).comments.map(({ text }) => text),
    ],
    [
      'New playlist name',
      () => fromSettings(page, 'Playlists'),
      () => act(page, 'Create'),
      '/playlists/create',
      async () => (await ada.call('/playlists/list', {})).playlists.map(({ name }) => name),
    ],
    [
      'New highlight name',
      async () => {
        for (const name of ['Your story', 'More', 'Add to highlight']) await act(page, name);
      },
      () => act(page, 'Create'),
      '/highlights/create',
      async () => (await ada.call('/highlights', { username: null })).highlights.map(({ name }) => name),
    ],
    [
      /^Add a comment/,
      async () => {
        await act(page, /^Notifications/);
        await atRest(notificationsOn(page));
        await act(page, /ben liked your voice post/);
        await act(page, 'Comments');
      },
      () => act(page, 'Send'),
      '/posts/comment',
      async () => (await ben.call('/posts/comments', { post_id })).comments.map(({ text }) => text),
    ],
  ];
  for (const [name, open, send, path, there] of fields) {
    await test.step(path, async () => {
      const field = page.getByRole('textbox', { name });
      await open();
      await field.fill('Frist');
      const lost = new Promise<void>(
        (resolve) =>
          void page.route(`**${path}`, async (route) => {
            await route.fetch();
            await route.abort();
            resolve();
          }),
      );
      // The phone can't load the list either, in which it would find what was sent.
      await page.route(`**${path}s`, (route) => route.abort());
      await send();
      await lost;
      await expect.poll(there).toContain('Frist');
      await expect(field).toHaveValue('Frist');
      await ben.call('/dm/send', message(ada, 'Look'));
      await act(page, 'Ben Sent a message');
      await atRest(chatOn(page));
      await page.unroute(`**${path}`);
      await page.keyboard.press('Escape');
      await open();
      await expect(field).toHaveValue('Frist');
      await field.fill('First');
      await page.unroute(`**${path}s`);
      await send();
      await expect.poll(async () => (await there()).filter((text) => /^Fr?i/.test(text))).toEqual(['First']);
      const home = page.getByRole('tab', { name: 'Home' });
      while (!(await home.isVisible())) await page.keyboard.press('Escape');
      await home.press('Enter');
    });
  }
});

test('whom a voice or a profile was about to be sent to is chosen again, with the words for them', async ({
  newPerson,
  signIn,
}) => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  await befriend(ada, ben);
  const voice = { caption: 'Rain', topic: '', duration_s: 0, audio_ref: null };
  await ben.call('/posts/create', voice);
  const { page } = await signIn(ada);
  const words = page.getByRole('textbox', { name: 'Message', exact: true });
  const places: [open: () => Promise<void>, person: string][] = [
    [() => act(page, 'Share'), 'Ben'],
    [
      async () => {
        await chooseTab(page, 'Profile');
        await act(page, 'Share profile');
      },
      'ben',
    ],
  ];
  for (const [open, name] of places) {
    const person = page.getByRole('checkbox', { name, exact: true });
    await open();
    await person.click();
    if (name === 'Ben') await words.fill('Listen!');
    await ben.call('/dm/send', message(ada, 'Look'));
    await act(page, 'Ben Sent a message');
    await atRest(chatOn(page));
    await page.keyboard.press('Escape');
    await open();
    await expect(person).toBeChecked();
    if (name === 'Ben') await expect(words).toHaveValue('Listen!');
    await page.keyboard.press('Escape');
    await expect(person).toHaveCount(0);
    await open();
    await expect(person).not.toBeChecked();
    await page.keyboard.press('Escape');
  }
});

test('what was being written is there again after a press on the same page led away', async ({ friends }) => {
  const [{ page, account: ada }, { account: ben }] = await friends('Ada', 'Ben');
  await ada.call('/groups/create', { name: 'Hikers', user_ids: [ben.user.user_id] });
  await ben.call('/posts/create', { caption: 'Rain', topic: '', duration_s: 0, audio_ref: null });
  await page.reload();
  const places: [field: string, open: () => Promise<void>, press: () => Promise<void>, there: Locator][] = [
    ['Message', () => act(page, 'Share'), () => act(page, 'Add to story'), button(page, 'Your story')],
    [
      'Group name',
      () => fromMessages(page, GROUP, 'Group menu', 'Group info'),
      () => act(page, /^Ben/),
      button(page, 'Message'),
    ],
  ];
  for (const [name, open, press, there] of places) {
    const field = page.getByRole('textbox', { name, exact: true }).last();
    await open();
    await field.fill('Nearly done');
    await press();
    await atRest(there);
    const home = page.getByRole('tab', { name: 'Home' });
    while (!(await home.isVisible())) await page.keyboard.press('Escape');
    await open();
    await expect(field).toHaveValue('Nearly done');
    await page.keyboard.press('Escape');
  }
});

test('a recorded note is there again after a banner led away, and can be shared', async ({
  newPerson,
  signIn,
}) => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  await befriend(ada, ben);
  const { page } = await signIn(ada);
  await fromMessages(page, 'Your note, new');
  await page.getByRole('radio', { name: 'Voice' }).click();
  await act(page, 'Tap to record');
  await act(page, /^Recording +0:0[1-9]/);
  await atRest(button(page, 'Record again'));
  await ben.call('/dm/send', message(ada, 'Look'));
  await act(page, 'Ben Sent a message');
  await atRest(chatOn(page));
  await page.keyboard.press('Escape');
  await fromMessages(page, 'Your note, new');
  await atRest(button(page, 'Record again'));
  await act(page, 'Share');
  await expect.poll(async () => (await ada.call('/notes/feed', {})).mine?.kind).toBe('voice');
});

test('a voice bio that was being recorded is there again after a banner led away, and can be saved', async ({
  friends,
}) => {
  const [{ page, account }, ben] = await friends('Ada', 'Ben');
  await fromSettings(page, 'Edit profile');
  await act(page, /^Tap to record/);
  for (const state of [/^Recording +0:0[1-9]/, /^Recorded 0:0[1-9]/]) {
    await atRest(button(page, state));
    await ben.account.call('/dm/send', message(account, 'Look'));
    await act(page, 'Ben Sent a message');
    await atRest(chatOn(page));
    await page.keyboard.press('Escape');
    await fromSettings(page, 'Edit profile');
  }
  await atRest(button(page, /^Recorded 0:0[1-9]/));
  await act(page, 'Save');
  const profile = () => account.call('/profile', { username: null });
  await expect.poll(profile).toMatchObject({ intro_ref: expect.any(String) });
});

test('a voice bio that is being saved outlasts a banner: it is saved, or there again', async ({
  friends,
}) => {
  const [{ page, account }, ben] = await friends('Ada', 'Ben');
  await fromSettings(page, 'Edit profile');
  await act(page, /^Tap to record/);
  await atRest(button(page, /^Recording +0:0[1-9]/));
  await page.getByRole('textbox', { name: 'Username' }).fill(`new.${account.user.username}`);
  await expect(page.getByText('Available')).toBeVisible();
  const saveAndLeave = async () => {
    const asked = new Promise<Route>((resolve) => void page.route('**/auth/username/change', resolve));
    await act(page, 'Save');
    const route = await asked;
    await ben.account.call('/dm/send', message(account, 'Look'));
    await act(page, 'Ben Sent a message');
    await atRest(chatOn(page));
    return route;
  };
  const failing = await saveAndLeave();
  await failing.abort();
  await expect(page.getByText("Couldn't save your profile")).toBeVisible();
  await page.keyboard.press('Escape');
  await fromSettings(page, 'Edit profile');
  await atRest(button(page, /^Recorded 0:0[1-9]/));
  await page.getByRole('textbox', { name: 'Username' }).fill(`new.${account.user.username}`);
  await expect(page.getByText('Available')).toBeVisible();
  const held = await saveAndLeave();
  // The editor opens anew before the first one is done.
  await page.keyboard.press('Escape');
  await fromSettings(page, 'Edit profile');
  await expect(page.getByRole('textbox', { name: 'Username' })).toBeVisible();
  await held.continue();
  const profile = () => account.call('/profile', { username: null });
  await expect.poll(profile).toMatchObject({ intro_ref: expect.any(String) });
});

/** What is drawn at some points of the window, but takes no touches. */
function deadParts(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const paints = (it: Element) => {
      const hasText = Array.from(it.childNodes).some((node) => node.nodeType === Node.TEXT_NODE);
      const clear = /^(transparent|rgba\(.*, 0\))$/.test(getComputedStyle(it).backgroundColor);
      return hasText || !clear || /^(img|svg|canvas|video)$/i.test(it.tagName);
    };
    const opacity = (it: Element | null): number =>
      it ? Number(getComputedStyle(it).opacity) * opacity(it.parentElement) : 1;
    const away = Array.from(document.querySelectorAll('[inert]'));
    const style = document.head.appendChild(document.createElement('style'));
    style.textContent = '* { pointer-events: auto !important }';
    for (const it of away) it.removeAttribute('inert');
    const found = new Set<string>();
    for (let y = 40; y < innerHeight; y += 90) {
      for (const x of [24, innerWidth / 2, innerWidth - 24]) {
        const top = document.elementsFromPoint(x, y).find((it) => paints(it) && opacity(it) > 0.05);
        if (top && away.some((it) => it.contains(top)))
          found.add(top.textContent?.slice(0, 60) || top.tagName);
      }
    }
    for (const it of away) it.setAttribute('inert', '');
    style.remove();
    return [...found];
  });
}
