/*
 * Drops in-app banners on request and counts how often one is opened. Each button sends its sample
 * through showBanner with a press handler added, and InAppBanner is mounted beside the buttons to
 * show it. Pressing the banner comes back through that handler and raises the count.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { useTheme } from '#/components/theme';
import { dmLabel, showBanner, type BannerItem } from '#/screens/shell/banners';
import { InAppBanner } from '#/screens/shell/InAppBanner';
import { notifyLabel } from '#/shared/notifyLabels';
import { Press } from '../Opens';
import type { GalleryPage } from '../types';

/**
 * A Map keeps its order of insertion, so the buttons appear as listed, and its unique labels serve
 * as React keys. The label functions may give nothing, hence the fallback to an empty body.
 */
const BANNERS = new Map<string, BannerItem>([
  [
    'A message',
    { name: 'Arjun Mehta', body: dmLabel('voice') ?? '', avatarKind: 'builtin', avatarRef: 'v07' },
  ],
  [
    'A notification',
    { name: 'Leena Das', body: notifyLabel('visual_comment') ?? '', avatarKind: 'builtin', avatarRef: 'v03' },
  ],
  [
    'A long name',
    {
      name: 'Maximiliana Wolkenstein-Trostburg von der Hohen Warte',
      body: notifyLabel('follow_accept') ?? '',
    },
  ],
  ['A name from right to left', { name: 'ليلى منصور', body: notifyLabel('follow_accept') ?? '' }],
]);

function Banners() {
  const theme = useTheme();
  // Counted with an updater function, since a banner can be pressed after later renders and must
  // add to the latest number.
  const [opened, setOpened] = useState(0);
  return (
    <>
      <InAppBanner />
      <Text style={{ color: theme.text2 }}>{`Opened ${opened} times`}</Text>
      {[...BANNERS].map(([label, item]) => (
        <Press
          key={label}
          label={label}
          onPress={() => showBanner({ ...item, onPress: () => setOpened((times) => times + 1) })}
        />
      ))}
    </>
  );
}

/**
 * Drawn once and not in both themes, so the page mounts a single InAppBanner.
 */
export const page: GalleryPage = {
  title: 'banners',
  items: [{ name: 'Drop in, swipe away, open', draw: () => <Banners /> }],
};
