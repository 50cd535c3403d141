import { Avatar } from '#/components/person/Avatar';
import { Glass } from '#/components/glass/Glass';
import { Confirm } from '#/components/overlay/Confirm';
import { PullRope } from '#/components/feed/PullRope';
import { Sheet } from '#/components/sheets/Sheet';
import { StoryTapAvatar } from '#/components/person/StoryAvatar';
import { useStoryRingStatus } from '#/components/person/useStoryRingStatus';
import { LiveVoiceWave } from '#/components/voice/LiveVoiceWave';
import { Wave } from '#/components/voice/Wave';
import { playUri } from '#/lib/voice/audio';
import { getThreadCache } from '#/lib/chat/threadCache';
import { ThreadScreen } from '../dm/ThreadScreen';
import { MessagesScreen } from '../messages/MessagesScreen';
import { AdminSheetRow } from '../moderation/AdminSheetRow';
import { NotificationsScreen } from '../profiles/NotificationsScreen';
import { UserProfileScreen } from '../profiles/UserProfileScreen';
import { StoryViewer } from '../stories/StoryViewer';
import { VoicePost } from '../voice/card/VoicePost';

const BEGIN_MS = 2500;
const APART_MS = 140;

/** The bundler runs a module when one of its names is first used: naming them here runs them ahead of that. */
const MODULES: (() => unknown)[] = [
  () => StoryTapAvatar,
  () => Avatar,
  () => PullRope,
  () => VoicePost,
  () => Sheet,
  () => Confirm,
  () => AdminSheetRow,
  () => StoryViewer,
  () => UserProfileScreen,
  () => Glass,
  () => LiveVoiceWave,
  () => Wave,
  () => playUri,
  () => getThreadCache,
  () => useStoryRingStatus,
  () => NotificationsScreen,
  () => ThreadScreen,
  () => MessagesScreen,
];

let begun = false;

/** Readies the screens that are opened next, a little at a time, once in the life of the app. */
export function warmScreens(): void {
  if (begun) return;
  begun = true;
  const prepare = (index: number) => {
    try {
      MODULES[index]?.();
    } catch (error) {
      console.warn('a module could not be prepared', error);
    }
    if (index + 1 < MODULES.length) setTimeout(() => prepare(index + 1), APART_MS);
  };
  setTimeout(() => prepare(0), BEGIN_MS);
}
