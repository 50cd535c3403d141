import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '#/components/theme';
import { dmLabel, showBanner, type BannerItem } from '#/lib/banners';
import { notifyLabel } from '#/lib/notifyLabels';
import { InAppBanner } from '#/screens/shell/InAppBanner';
import { BothThemes } from '../BothThemes';
import { Press } from '../Opens';
import type { GalleryPage } from '../types';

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
]);

function Banners() {
  const [opened, setOpened] = useState(0);
  return (
    <>
      <BothThemes>
        <Stage opened={opened} />
      </BothThemes>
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

function Stage({ opened }: { opened: number }) {
  const theme = useTheme();
  return (
    <View style={styles.stage}>
      <InAppBanner />
      <Text style={{ color: theme.text2 }}>{`Opened ${opened} times`}</Text>
    </View>
  );
}

export const page: GalleryPage = {
  title: 'banners',
  items: [{ name: 'Drop in, swipe away, open', draw: () => <Banners /> }],
};

const styles = StyleSheet.create({ stage: { height: 110, justifyContent: 'flex-end' } });
