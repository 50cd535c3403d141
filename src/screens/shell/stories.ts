import type { StoryItem } from '#/contract/stories';
import { registerBackLayer } from '#/lib/backLayers';
import type { Peer } from '#/lib/chat/convo';
import { hasRing, type StoryOriginRect } from '#/lib/stories/avatarTap';
import type { StoryOpenRequest } from '#/lib/stories/openRequest';
import { whenSeenIsTold } from '#/lib/stories/seen';
import { emitStoryActivityEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';
import { bump, change, type ShellCore } from './core';
import { openUser } from './people';
import { waitsOf } from './waits';

const STORY_PATIENCE_MS = 350;

/** Opens the stories of a tapped person if they come quickly, else the profile; neither once the user has left. */
export function openStoryOrProfile(
  core: ShellCore,
  person: Peer,
  fallback: (() => void) | undefined,
  rect: StoryOriginRect | null,
): void {
  const openProfile = () => (fallback ? fallback() : openUser(core, person));
  const { token } = core.host.session;
  const held = waitsOf(core);
  held.dropStories?.();
  if (!hasRing(token, person.user_id)) {
    openProfile();
    return;
  }
  const isStillHere = startHere(core);
  const patience = setTimeout(() => decide(openProfile), STORY_PATIENCE_MS);
  // Back closes what is about to open, and not the page beneath, or the app.
  const letBackGo = registerBackLayer(drop);
  held.dropStories = drop;
  function drop() {
    clearTimeout(patience);
    letBackGo();
    held.dropStories = undefined;
  }
  // Once, and only for the latest tap: two would open the stories and the profile over one another.
  function decide(open: () => void) {
    if (held.dropStories !== drop) return;
    drop();
    if (core.alive && isStillHere()) open();
  }
  social.storyOfUser(token, person).then(
    ({ group }) => decide(group?.items.length ? () => openStoryGroup(core, { ...group, rect }) : openProfile),
    () => decide(openProfile),
  );
}

/** Answers whether the user is still on the same page. */
export function startHere(core: ShellCore): () => boolean {
  const { tab, nav, convo, profileUser } = core.state.get();
  return () => {
    const now = core.state.get();
    return now.tab === tab && now.nav === nav && now.convo === convo && now.profileUser === profileUser;
  };
}

export function openStoryGroup(
  core: ShellCore,
  { items, author, rect }: Pick<StoryOpenRequest, 'items' | 'author' | 'rect'>,
): void {
  const mine = author.user_id === core.host.session.user.user_id;
  if (items.length > 0) change(core, { storyViewer: { items, author, rect, mine } });
}

/** The server may not know yet which stories were seen last: asked any sooner, it would call them new. */
export async function storyViewerClosed(core: ShellCore): Promise<void> {
  change(core, { storyViewer: null });
  await whenSeenIsTold();
  if (core.alive) bump(core, 'storyRefreshKey');
}

export async function storyViewerClosedByUser(core: ShellCore): Promise<void> {
  await storyViewerClosed(core);
  emitStoryActivityEvent();
}

/** By now the user may be watching somebody else's stories. */
export function storyDeleted(core: ShellCore, id: string): void {
  if (core.state.get().storyViewer?.items.some((item) => item.id === id)) void storyViewerClosed(core);
  else bump(core, 'storyRefreshKey');
}

export function addToHighlight(core: ShellCore, highlightStory: StoryItem): void {
  change(core, { storyViewer: null, highlightStory });
}
