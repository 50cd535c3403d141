import type { IconName } from '#/components/icons/Icon';
import type { ProfileTab } from '#/lib/profiles/tabLists';

export const PROFILE_TABS: readonly { key: ProfileTab; icon: IconName; label: string }[] = [
  { key: 'posts', icon: 'waveform', label: 'Voices' },
  { key: 'moments', icon: 'image', label: 'Moments' },
  { key: 'reposts', icon: 'repost', label: 'Reposts' },
];
