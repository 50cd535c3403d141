/*
 * Lets the feed's controls be worked by hand: tabs that can be added and removed, segmented
 * switches, and a list that is pulled to refresh. Each sample holds its own state, standing in for
 * the screen that would own it. They go through inBothThemes as components, so each theme has a
 * separate copy with separate state.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { FeedTabs } from '#/components/feed/FeedTabs';
import { GlassSegment } from '#/components/glass/GlassSegment';
import { PullRope } from '#/components/feed/PullRope';
import { useTheme } from '#/components/theme';
import { inBothThemes } from '../inBothThemes';
import type { GalleryPage } from '../types';

/**
 * Used twice, as the first set of tabs and as the rows of the refreshed list.
 */
const names = [
  'Jazz',
  'Night walks',
  'Philosophy',
  'Cooking',
  'Field recordings',
  'Poems',
  'Trains',
  'Rain',
  'Tea',
];

function Tabs() {
  const [feeds, setFeeds] = useState(names.map((name, index) => ({ id: String(index), name })));
  // Matches none of the ids above, which are '0' to '8', so at first none of these feeds is the
  // active one.
  const [active, setActive] = useState('foryou');
  return (
    <FeedTabs
      feeds={feeds}
      active={active}
      onSelect={setActive}
      onAdd={() => setFeeds((held) => [...held, { id: String(held.length), name: 'New feed' }])}
      onMenu={(feed) => setFeeds((held) => held.filter((each) => each !== feed))}
    />
  );
}

/**
 * The items come with a third value of 3, with 0 and with none, and one label is too long on
 * purpose; together they cover the cases a segment has to lay out.
 */
function Segments() {
  const [value, setValue] = useState<'chats' | 'requests'>('chats');
  const [look, setLook] = useState('theme');
  return (
    <>
      <GlassSegment
        items={[
          ['chats', 'Chats', 3],
          ['requests', 'Requests', 0],
        ]}
        value={value}
        onChange={setValue}
      />
      <GlassSegment
        items={[
          ['theme', 'Theme'],
          ['font', 'Font'],
          ['long', 'A label too long for its tab'],
        ]}
        value={look}
        onChange={setLook}
      />
    </>
  );
}

function Refreshed() {
  const { card, text } = useTheme();
  const [times, setTimes] = useState(0);
  // Waits 900 ms before it counts, and returns its promise so that the list can tell when the
  // refresh has ended.
  const refresh = async () => {
    await new Promise((resolve) => setTimeout(resolve, 900));
    setTimes((count) => count + 1);
  };
  // The height must be smaller than the content for the list to scroll. Padding and margins alone
  // make a row 36 + 8 = 44 high, so nine rows take at least 396, more than 320.
  return (
    <View style={{ height: 320 }}>
      <PullRope
        data={names}
        onRefresh={refresh}
        ListHeaderComponent={<Text style={{ color: text }}>{`Refreshed ${times} times`}</Text>}
        renderItem={({ item }) => (
          <Text style={{ padding: 18, marginVertical: 4, backgroundColor: card, color: text }}>{item}</Text>
        )}
      />
    </View>
  );
}

export const page: GalleryPage = {
  title: 'feed',
  items: [
    { name: 'feed tabs', draw: inBothThemes(Tabs) },
    { name: 'segments', draw: inBothThemes(Segments) },
    { name: 'pull to refresh', draw: inBothThemes(Refreshed) },
  ],
};
