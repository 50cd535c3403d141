import { useEffect, useState } from 'react';
import { BRAND_A } from '#/lib/brand';
import { shapeFromLevels } from '#/lib/levelMeter';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { LiveDot, LiveVoiceWave } from '#/components/waves/LiveVoiceWave';
import { TakeWave } from '#/components/waves/TakeWave';
import { Wave } from '#/components/waves/Wave';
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
  return <Wave seed="abc" playing progress={seconds / 12} playedColor={BRAND_A} restColor="#555555" />;
}

function Recording() {
  const amp = useAnimatedValue(0);
  return (
    <>
      <LiveDot amp={amp} />
      <LiveVoiceWave amp={amp} height={64} barW={3.5} gap={3} fadeTo="#000000" />
    </>
  );
}

function Take() {
  const [progress, setProgress] = useState(0.4);
  return (
    <TakeWave shape={shapeFromLevels(LEVELS)} height={56} progress={progress} playing onSeek={setProgress} />
  );
}

export const page: GalleryPage = {
  title: 'waves',
  items: [
    {
      name: 'half played',
      draw: () => <Wave seed="abc" progress={0.5} playedColor={BRAND_A} restColor="#555555" />,
    },
    { name: 'playing', draw: Playing },
    { name: 'recording without a level', draw: Recording },
    { name: 'a take, tapped to seek', draw: Take },
    { name: 'before a take', draw: () => <TakeWave shape={shapeFromLevels([])} height={56} /> },
  ],
};
