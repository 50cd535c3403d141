import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { FeedsGlyph, HomeOutline, MomentsGlyph, SearchGlyph } from '#/components/icons/glyphs';
import { HeartGradient } from '#/components/icons/HeartGradient';
import { Icon, type IconName } from '#/components/icons/Icon';
import { PopIcon } from '#/components/icons/PopIcon';
import { RepostIcon } from '#/components/icons/RepostIcon';
import { filledIcons, strokeIcons } from '#/components/icons/table';
import { useTheme } from '#/components/theme';
import { BothThemes } from '../BothThemes';
import type { GalleryPage } from '../types';

const NAMES = [...strokeIcons.keys(), ...filledIcons.keys()] as IconName[];

export const page: GalleryPage = {
  title: 'icons',
  items: [
    { name: 'All at 20', draw: () => <Sheet size={20} /> },
    { name: 'All at 48', draw: () => <Sheet size={48} /> },
    { name: 'Fill, unknown name', draw: Special },
    { name: 'Tab glyphs', draw: Glyphs },
    { name: 'Heart, pop and repost: tap them', draw: Switches },
  ],
};

function Sheet({ size }: { size: number }) {
  return (
    <BothThemes>
      <Row>
        {NAMES.map((name) => (
          <Themed key={name} name={name} size={size} />
        ))}
      </Row>
    </BothThemes>
  );
}

function Special() {
  return (
    <BothThemes>
      <Row>
        <Themed name="bookmark" size={32} fill="#ff5c7a" />
        <Themed name="heart" size={32} fill="#ff5c7a" />
        <Themed name="play" size={32} fill="#ff5c7a" />
        <Themed name={'no such icon' as IconName} size={32} />
      </Row>
    </BothThemes>
  );
}

function Themed(props: { name: IconName; size: number; fill?: string }) {
  return <Icon {...props} color={useTheme().text} />;
}

function Glyphs() {
  return (
    <BothThemes>
      <GlyphRow />
    </BothThemes>
  );
}

function GlyphRow() {
  const { text: color, bg } = useTheme();
  const look = { size: 30, color };
  return (
    <Row>
      <HomeOutline {...look} />
      <Icon name="home-fill" {...look} />
      <MomentsGlyph {...look} bg={bg} />
      <MomentsGlyph {...look} bg={bg} filled />
      <FeedsGlyph {...look} bg={bg} />
      <FeedsGlyph {...look} bg={bg} filled />
      <SearchGlyph {...look} />
      <SearchGlyph {...look} filled />
    </Row>
  );
}

function Switches() {
  return (
    <BothThemes>
      <SwitchRow />
    </BothThemes>
  );
}

function SwitchRow() {
  const { text: color } = useTheme();
  const [on, setOn] = useState(false);
  return (
    <Pressable accessibilityRole="button" accessibilityLabel="Switch" onPress={() => setOn(!on)}>
      <Row>
        <HeartGradient size={48} filled={on} color={color} />
        <PopIcon active={on}>
          <Icon name="bookmark" size={48} color={color} fill={on ? color : 'none'} />
        </PopIcon>
        <RepostIcon size={48} active={on} color={color} activeColor="#12a150" />
      </Row>
    </Pressable>
  );
}

function Row({ children }: { children: React.ReactNode }) {
  return <View style={styles.row}>{children}</View>;
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', flexWrap: 'wrap', gap: 14 } });
