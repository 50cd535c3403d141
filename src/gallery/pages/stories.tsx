/*
 * Shows story avatars in four sizes and the story tray in three states. The trays share one list
 * of sample entries and differ only in the flags given to their factory. A line of text beneath
 * each tray tells what was last tapped, since no story viewer opens on this page.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { StoryAvatar } from '#/components/person/StoryAvatar';
import { StoryRow, type StoryTrayEntry } from '#/components/person/StoryRow';
import { useTheme } from '#/components/theme';
import { notifyStoryClosed } from '#/lib/stories/storyBuses';
import { BothThemes } from '../BothThemes';
import { inBothThemes } from '../inBothThemes';
import { PHOTO } from '../photo';
import type { GalleryPage } from '../types';

function Rings() {
  // Each row holds an unseen story, a seen one, an unseen one on an avatar with the fire ring, and
  // that ring without a story.
  return (
    <BothThemes>
      {[24, 32, 52, 68].map((size) => (
        <View key={size} style={styles.row}>
          <StoryAvatar size={size} uri={PHOTO} hasStory />
          <StoryAvatar size={size} uri={PHOTO} hasStory seen />
          <StoryAvatar size={size} avatarKind="builtin" avatarRef="v19" hasStory ring="fire" />
          <StoryAvatar size={size} avatarKind="builtin" avatarRef="v19" ring="fire" />
        </View>
      ))}
    </BothThemes>
  );
}

/**
 * Only indexes 3 and 4, Linus and Mae, count as seen. The refs step by four, from v2 for Ada to
 * v18 for Mae.
 */
const others: StoryTrayEntry[] = ['Ada', 'Marguerite Duval', 'Grace', 'Linus', 'Mae'].map((name, index) => ({
  username: name,
  name,
  mine: false,
  seen: index > 2,
  avatarKind: 'builtin',
  avatarRef: `v${index * 4 + 2}`,
}));
const mine: StoryTrayEntry = {
  username: 'me',
  name: 'Me',
  mine: true,
  seen: false,
  avatarKind: 'builtin',
  avatarRef: 'v10',
};

/**
 * Called once per item while the module loads, so each tray is a stable component type. Calling it
 * during a render would make a new type each time, and React would remount the tray and lose the
 * last tap.
 */
function tray(state: { posting?: boolean; hasStory?: boolean }) {
  return function Tray() {
    const { text2 } = useTheme();
    const [last, setLast] = useState('Nothing tapped');
    // The own entry leads the array in all three trays, even without hasStory, so only the flags
    // in state tell them apart.
    return (
      <>
        <StoryRow
          {...state}
          stories={[mine, ...others]}
          onOpen={(index, rect) => {
            setLast(`Opened ${index} ${rect ? 'from its picture' : 'from nowhere'}`);
            // With no viewer to close, the news that a story was closed is sent 600 ms after the
            // tap instead.
            setTimeout(notifyStoryClosed, 600);
          }}
          onAddNew={() => setLast('Adding')}
        />
        <Text style={{ color: text2 }}>{last}</Text>
      </>
    );
  };
}

export const page: GalleryPage = {
  title: 'stories',
  items: [
    { name: 'unseen, seen, without a story', draw: Rings },
    { name: 'tray without an own story', draw: inBothThemes(tray({})) },
    { name: 'tray with an own story', draw: inBothThemes(tray({ hasStory: true })) },
    { name: 'tray while posting', draw: inBothThemes(tray({ posting: true })) },
  ],
};

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingVertical: 8 },
});
