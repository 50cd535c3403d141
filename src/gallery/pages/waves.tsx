import { useEffect, useState } from 'react';
import { BRAND_A } from '#/lib/brand';
import { shapeFromLevels } from '#/lib/voice/levelMeter';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { LiveDot, LiveVoiceWave } from '#/components/voice/LiveVoiceWave';
import { TakeWave } from '#/components/voice/TakeWave';
import { useTheme } from '#/components/theme';
import { Wave } from '#/components/voice/Wave';
import { inBothThemes } from '../inBothThemes';
import type { GalleryPage } from '../types';

const LEVELS = Array.from({ length: 200 }, (_, index) =>
  Math.abs(Math.sin(index / 9) * Math.sin(index / 31)),
);

function Playing() {
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setSeconds((now) => (now + 0.1) % 12), 100);
    return () => clearInterval(timer);
  }, []);
  return <Wave seed="abc" playing progress={seconds / 12} />;
}

function Recording() {
  const theme = useTheme();
  const amp = useAnimatedValue(0);
  return (
    <>
      <LiveDot amp={amp} />
      <LiveVoiceWave amp={amp} color={BRAND_A} height={64} barW={3.5} gap={3} fadeTo={theme.bg} />
    </>
  );
}

function Take() {
  const [progress, setProgress] = useState(0.4);
  const theme = useTheme();
  return (
    <TakeWave
      shape={shapeFromLevels(LEVELS)}
      height={56}
      progress={progress}
      playing
      onSeek={setProgress}
      rest={theme.text3}
    />
  );
}

export const page: GalleryPage = {
  title: 'waves',
  items: [
    { name: 'half played', draw: inBothThemes(() => <Wave seed="abc" progress={0.5} />) },
    { name: 'playing', draw: inBothThemes(Playing) },
    { name: 'recording without a level', draw: inBothThemes(Recording) },
    { name: 'a take, tapped to seek', draw: inBothThemes(Take) },
    { name: 'before a take', draw: () => <TakeWave shape={shapeFromLevels([])} height={56} /> },
  ],
};
