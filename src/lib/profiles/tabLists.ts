import type { PostView } from '#/api/postView';
import type { Cursor } from '#/contract';
import type { MomentPage, MomentPost } from '#/contract/moments';
import type { UserSummary } from '#/contract/user';
import type { VoiceListPage, VoicePostRecord } from '#/contract/voice';
import { askedNow } from '#/lib/asked';
import type { Peer } from '#/lib/chat/convo';
import { createPaged, PAGE, withMore, type Page } from '#/lib/pages';
import { withNewLooks } from '#/lib/posts/authors';
import { askPosts } from '#/lib/posts/marks';
import { onPostDeleted, onPostReturned } from '#/lib/posts/postEvents';
import { UNREACHED } from '#/lib/unreached';
import { social, toPostView } from '#/social';

export type ProfileTab = 'posts' | 'moments' | 'reposts';

/** What the tabs of a profile show; null: not loaded yet, `UNREACHED`: it failed. */
export interface TabLists {
  posts: PostView[] | null;
  moments: MomentPost[] | null;
  reposts: PostView[] | null;
}

/** When each post was taken out, by id. */
const gone = new Map<string, number>();
onPostDeleted((id) => gone.set(id, askedNow()));
onPostReturned((id) => gone.delete(id));

/** A list that was asked for before a post was deleted still has it. */
export function stillThere<Post extends { id: string }>(posts: Post[], asked: number): Post[] {
  return posts.filter(({ id }) => (gone.get(id) ?? 0) <= asked);
}

type PostIn<Tab extends ProfileTab> = NonNullable<TabLists[Tab]>[number];

const CALLS = { posts: 'userPosts', moments: 'visualUser', reposts: 'userReposts' } as const;

export interface TabPage<Post> extends Page<Post> {
  /** The person's posts are withheld from the viewer. */
  withheld: boolean;
}

/** A page of a tab, by default the first; fails when it can't be had now. */
export async function fetchTab<Tab extends ProfileTab>(
  token: string,
  person: Peer,
  tab: Tab,
  before: Cursor | null = null,
): Promise<TabPage<PostIn<Tab>>> {
  const { asked, ...reply } = await askPosts<MomentPage | VoiceListPage>(() =>
    social[CALLS[tab]](token, person, before, PAGE),
  );
  const posts = stillThere<MomentPost | VoicePostRecord>(reply.posts, asked);
  return {
    rows: posts.map((post) => ('media_kind' in post ? post : toPostView(post))) as PostIn<Tab>[],
    next: reply.next_before ?? null,
    withheld: 'private' in reply && Boolean(reply.private),
  };
}

type Post = PostIn<ProfileTab>;

/** How each tab of a profile grows towards its end. */
export function createTabPages({
  get,
  set,
  load,
}: {
  get: () => TabLists;
  set: (lists: Partial<TabLists>) => void;
  load: (tab: ProfileTab, before: Cursor) => Promise<Page<Post>>;
}) {
  const pagedFor = (tab: ProfileTab) =>
    createPaged<Post>(
      (before) => load(tab, before),
      (rows) => {
        // The tab may have been emptied meanwhile, as its posts are withheld or behind a block.
        const shown = get()[tab];
        if (shown?.length) set({ [tab]: withMore<Post>(shown, rows) });
      },
    );
  const tabs = { posts: pagedFor('posts'), moments: pagedFor('moments'), reposts: pagedFor('reposts') };
  return {
    /** The tab with a first page that has come anew. */
    renewed: (tab: ProfileTab, first: Page<Post>): Partial<TabLists> => ({
      [tab]: tabs[tab].renew(get()[tab], first),
    }),
    more: (tab: ProfileTab) => void (get()[tab]?.length && tabs[tab].more()),
    stop: () => Object.values(tabs).forEach((tab) => tab.stop()),
  };
}

/** The tabs that couldn't be loaded, without the posts, which come with the page itself. */
export function missedTabs(lists: TabLists): ('moments' | 'reposts')[] {
  return (['moments', 'reposts'] as const).filter((tab) => lists[tab] === UNREACHED);
}

export function withoutPost({ posts, moments, reposts }: TabLists, id: string): Partial<TabLists> {
  // The very same list when the post isn't in it: posts go on every screen, and each would be drawn again.
  const others = <Post extends { id: string }>(list: Post[] | null) =>
    list?.some((post) => post.id === id) ? list.filter((post) => post.id !== id) : list;
  return { posts: others(posts), moments: others(moments), reposts: others(reposts) };
}

/** The tabs with what somebody looks like by now, wherever they are the author. */
export function withPerson({ posts, moments, reposts }: TabLists, person: UserSummary): Partial<TabLists> {
  return {
    posts: posts && withNewLooks(posts, person),
    moments: moments && withNewLooks(moments, person),
    reposts: reposts && withNewLooks(reposts, person),
  };
}
