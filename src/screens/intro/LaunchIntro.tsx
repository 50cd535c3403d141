import { useEffect, useState } from 'react';
import { Animated, Image, StyleSheet, View } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { DOT_CANVAS, DOT_DATA_URI } from '#/lib/updates/dotImage';
import { useStore } from '#/lib/store';
import { useUpdatingAtStart, type LaunchPhase } from '#/lib/updates/updates';
import { SystemBars } from '#/platform/systemBars';
import { frameSize, useFrameSize } from '#/platform/window';
import { createIntro } from './introRun';
import { MARK_SIZE, REST, WRITE_FRAME_H, WRITE_FRAME_W } from './logoGeometry';
import { FormingMark, KivoWrite } from './LogoSprites';
import { RoamFx } from './RoamFx';
import { roamPath } from './roamPath';

const WORD_WIDTH = 150;
const WORD_HEIGHT = (WORD_WIDTH * WRITE_FRAME_H) / WRITE_FRAME_W;
const GAP = 4;

Image.prefetch(DOT_DATA_URI).catch(() => undefined);

/** Covers the app from its first moment until it can be used. */
export function LaunchIntro() {
  return <Intro phase={useUpdatingAtStart()} />;
}

export function Intro({ phase }: { phase: LaunchPhase }) {
  const win = useFrameSize();
  const [path] = useState(() => roamPath(frameSize().width, frameSize().height));
  const [intro] = useState(() => createIntro(path));
  const stage = useStore(intro.stage);
  const shown = useAnimatedValue(1);
  useEffect(() => intro.start(), [intro]);
  useEffect(() => intro.follow(phase), [intro, phase]);
  if (stage === 'gone') return null;

  const { ring, word, roam, homeX, homeY, fx, leave } = intro.values;
  const along = (places: number[]) =>
    roam.interpolate({ inputRange: path.T, outputRange: places, extrapolate: 'clamp' });
  const opacity = leave.interpolate({ inputRange: [0, 0.7, 1], outputRange: [1, 1, 0] });
  const translateY = leave.interpolate({ inputRange: [0, 1], outputRange: [0, -win.height / 2] });
  const scale = leave.interpolate({ inputRange: [0, 1], outputRange: [1, 0.94] });
  return (
    <Animated.View testID="intro" style={[styles.page, { opacity }]}>
      <SystemBars style="light" />
      <Animated.View style={[styles.content, { transform: [{ translateY }, { scale }] }]}>
        {stage === 'roam' && (
          <>
            <RoamFx roam={roam} path={path} fx={fx} win={win} rest={REST} />
            <Animated.Text style={[styles.note, { opacity: fx }]}>Getting updates…</Animated.Text>
          </>
        )}
        <Animated.View
          style={[
            styles.mark,
            {
              transform: [
                { translateX: Animated.add(along(path.X), homeX) },
                { translateY: Animated.add(along(path.Y), homeY) },
              ],
            },
          ]}
        >
          <FormingMark size={MARK_SIZE} dot={shown} ring={ring} />
        </Animated.View>
        <View style={styles.word}>
          <KivoWrite width={WORD_WIDTH} progress={word} />
        </View>
        {stage === 'still' && (
          <Image source={{ uri: DOT_DATA_URI }} fadeDuration={0} resizeMode="contain" style={styles.dot} />
        )}
      </Animated.View>
    </Animated.View>
  );
}

const middle = { position: 'absolute', left: '50%', top: '50%' } as const;
const styles = StyleSheet.create({
  page: { ...StyleSheet.absoluteFill, zIndex: 1, backgroundColor: '#0a0b0f', overflow: 'hidden' },
  content: { flex: 1 },
  mark: { ...middle, marginLeft: -MARK_SIZE / 2, marginTop: -(WORD_HEIGHT / 2 + GAP + MARK_SIZE) },
  word: { ...middle, marginLeft: -WORD_WIDTH / 2, marginTop: -WORD_HEIGHT / 2 },
  dot: { ...middle, ...DOT_CANVAS, marginLeft: -DOT_CANVAS.width / 2, marginTop: -DOT_CANVAS.height / 2 },
  note: {
    position: 'absolute',
    bottom: 52,
    alignSelf: 'center',
    color: 'rgba(255,255,255,0.6)',
    fontSize: 12.5,
    fontWeight: '600',
    letterSpacing: 0.6,
  },
});
