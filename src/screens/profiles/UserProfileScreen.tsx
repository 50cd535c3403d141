import { useEffect } from 'react';
import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { SessionUser } from '#/contract/auth';
import type { StoryItem } from '#/contract/stories';
import type { UserSummary } from '#/contract/user';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import { hideProfileShell } from '#/lib/profileShell';
import type { Person } from '#/lib/person';

interface Props {
  /** Whose profile shows; null keeps it closed. */
  username: string | null;
  token: string;
  me: SessionUser;
  onClose: () => void;
  onMessage: (username: string, user?: Person) => void;
  onOpenProfile: (username: string) => void;
  onOpenStory: (story: { items: StoryItem[]; author: UserSummary; rect?: StoryOriginRect | null }) => void;
  onProfileChanged: () => void;
}

export function UserProfileScreen({ username, onClose }: Props) {
  useEffect(() => {
    if (!username) return undefined;
    const timer = setTimeout(hideProfileShell, 320);
    return () => clearTimeout(timer);
  }, [username]);
  return <NotBuiltPage title="This profile" open={username !== null} onClose={onClose} />;
}
