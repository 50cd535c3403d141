/**
 * What lies over what. The shell draws its pages by these levels, and the back button closes by them; of two on one
 * level the one that opened later lies above. A page inside another page counts from there.
 */
export const LEVELS = {
  /** What is left when nothing is open. */
  beneath: -1,
  /** The tabs, and whatever says nothing else. */
  ground: 0,
  /** Below the pages, so that a tapped notification opens over what is being made. */
  composer: 44,
  /** Every `Panel` without a level of its own. */
  page: 45,
  /** Inside the messages page: the new group lies under the chat that it becomes. */
  newGroup: 48,
  groupChat: 50,
  chat: 60,
  /** The page with the name that stands until the profile is built. */
  profileShell: 69,
  profile: 70,
  chatOverProfile: 80,
  /** Inside the Moments tab. */
  tagPage: 85,
  /** A story made of a post that was shared from one of the pages. */
  sharedStory: 90,
  call: 95,
  storyViewer: 98,
  signIn: 900,
  /** Modals, sheets and dialogs: drawn over the whole app, in the order of opening. */
  layer: 1000,
  /** Above those, and above banners and toasts. */
  wall: 100_000,
} as const;
