// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { getProfileCache } from '#/lib/profiles/profileCache';
import { emitHighlightsEvent, emitStoryActivityEvent } from '#/lib/stories/storyBuses';
import { useStoryOf } from './person/useStoryOf';
import { useHighlights } from './useHighlights';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const server = vi.hoisted(() => ({ listHighlights: vi.fn(), storyOfUser: vi.fn() }));
vi.mock('#/social', () => ({ social: server }));
vi.mock('#/lib/stories/storyPrefetch', () => ({ prefetchStoryGroups: () => undefined }));

const ben = { user_id: 'u2', username: 'ben' };
const old = { id: 'deleted' };

test.each([
  {
    what: 'highlight',
    call: server.listHighlights,
    use: () => ({
      row: useHighlights('token', ben).highlights,
      kept: getProfileCache('token', ben.user_id)?.highlights,
    }),
    happen: () => emitHighlightsEvent('u2'),
    before: { highlights: [old] },
    after: { highlights: [] },
    shows: { row: [], kept: [] },
  },
  {
    what: 'story',
    call: server.storyOfUser,
    use: () => useStoryOf('token', ben, false),
    happen: () => emitStoryActivityEvent(),
    before: { group: { items: [old] } },
    after: { group: null },
    shows: null,
  },
])('a deleted $what stays away from a profile when an older answer comes', async (row) => {
  const answers: ((reply: unknown) => void)[] = [];
  row.call.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  let shown: unknown;
  function Page() {
    shown = row.use();
    return null;
  }
  const root = createRoot(document.createElement('div'));
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<Page />));
  await act(async () => row.happen());
  await act(async () => answers[1]!(row.after));
  await act(async () => answers[0]!(row.before));
  expect(shown).toEqual(row.shows);
});
