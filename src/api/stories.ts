import type { Body, Retried } from '#/contract';
import type { StoryOverlay } from '#/contract/overlays';
import type { StoryItem } from '#/contract/stories';
import type { Named } from '#/contract/user';
import { named, namedOrMe } from './named';
import { post } from './request';

export interface NewStory extends Retried {
  media_id: string;
  kind: StoryItem['kind'];
  caption?: string;
  /** The crop first. */
  overlays?: StoryOverlay[] | null;
  background?: string | null;
}

/** Stories, shown for a day, and highlights, kept on a profile. */
export const stories = {
  storyTray: (token: string) => post('/stories/tray', { token }),
  storyRingStatus: (token: string, user_ids: string[]) => post('/stories/ring_status', { token, user_ids }),
  storyOfUser: (token: string, whom: Named) => post('/stories/of_user', { token, ...named(whom) }),
  createStory: (
    token: string,
    { media_id, kind, caption = '', overlays = null, background = null, client_id }: NewStory,
  ) => post('/stories/create', { token, media_id, kind, caption, overlays, background, client_id }),
  deleteStory: (token: string, story_id: string) => post('/stories/delete', { token, story_id }),
  storyView: (token: string, story_id: string) => post('/stories/view', { token, story_id }),
  storyLike: (token: string, story_id: string, on: boolean) => post('/stories/like', { token, story_id, on }),
  storyActivity: (token: string, story_id: string) => post('/stories/activity', { token, story_id }),
  storyCommentsToggle: (token: string, story_id: string, off: boolean) =>
    post('/stories/comments_toggle', { token, story_id, off }),
  storyComments: (token: string, story_id: string) => post('/stories/comments', { token, story_id }),
  storyComment: (
    token: string,
    story_id: string,
    text: string,
    parent_id: string | null = null,
    { client_id }: Retried = {},
  ) => post('/stories/comment', { token, story_id, text, parent_id, client_id }),
  storyCommentDelete: (token: string, comment_id: string) =>
    post('/stories/comment/delete', { token, comment_id }),
  storyHideFrom: (token: string, whom: Named, on: boolean) =>
    post('/stories/hide', { token, ...named(whom), on }),
  storyHideList: (token: string) => post('/stories/hidden', { token }),

  /** null: the caller's own. */
  listHighlights: (token: string, whom: Named | null = null) =>
    post('/highlights', { token, ...namedOrMe(whom) }),
  getHighlight: (token: string, highlight_id: string) => post('/highlights/get', { token, highlight_id }),
  createHighlight: (token: string, highlight: Body<'/highlights/create'>) =>
    post('/highlights/create', { ...highlight, token }),
  addToHighlight: (token: string, item: Body<'/highlights/add'>) =>
    post('/highlights/add', { ...item, token }),
  removeHighlightItem: (token: string, item: Body<'/highlights/remove-item'>) =>
    post('/highlights/remove-item', { ...item, token }),
  editHighlight: (token: string, changes: Body<'/highlights/edit'>) =>
    post('/highlights/edit', { ...changes, token }),
  deleteHighlight: (token: string, highlight_id: string) =>
    post('/highlights/delete', { token, highlight_id }),
};
