import { minutesSince, type PostView } from '#/api/postView';

/** Each part is cut down: 119 minutes are "1 hours ago". */
export function minutesAgoText(minutes: number): string {
  if (minutes < 60) return `${minutes} minutes ago`;
  if (minutes < 1440) return `${Math.floor(minutes / 60)} hours ago`;
  return `${Math.floor(minutes / 1440)} days ago`;
}

/** The same record where its age still reads the same: its card isn't drawn again then. */
export function withAge(post: PostView): PostView {
  if (post.createdAt === undefined) return post;
  const minutesAgo = minutesSince(post.createdAt);
  return minutesAgoText(minutesAgo) === minutesAgoText(post.minutesAgo) ? post : { ...post, minutesAgo };
}
