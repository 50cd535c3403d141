import { useState } from 'react';
import Svg, { G, Path } from 'react-native-svg';
import { useOnSwitch } from '#/components/useOnSwitch';
import { Icon } from './Icon';
import { LOOP, repostArrows } from './repostLoop';

interface Props {
  size?: number;
  active?: boolean;
  color?: string;
  activeColor?: string;
  strokeWidth?: number;
}

const TURN_MS = 520;
/** On their way round a corner the arrowheads reach over the icon's edge, by less than this on the 24-unit grid. */
const MARGIN = 4;

/** The repost arrows; each travels to the other's place when the icon switches on or off. */
export function RepostIcon({
  size = 24,
  active = false,
  color = '#0a0a0a',
  activeColor = color,
  strokeWidth = 1.9,
}: Props) {
  const margin = (size * MARGIN) / 24;
  const [progress, setProgress] = useState(1);
  const ink = active ? activeColor : color;

  useOnSwitch(active, () => {
    const started = performance.now();
    let frame = requestAnimationFrame(function turn() {
      const done = Math.min(1, (performance.now() - started) / TURN_MS);
      setProgress(done);
      if (done < 1) frame = requestAnimationFrame(turn);
    });
    return () => cancelAnimationFrame(frame);
  });

  if (progress === 1) return <Icon name="repost" size={size} color={ink} strokeWidth={strokeWidth} />;
  return (
    <Svg
      width={size + 2 * margin}
      height={size + 2 * margin}
      viewBox={`${-MARGIN} ${-MARGIN} ${24 + 2 * MARGIN} ${24 + 2 * MARGIN}`}
      style={{ margin: -margin }}
    >
      <G fill="none" stroke={ink} strokeWidth={strokeWidth} strokeLinecap="round" strokeLinejoin="round">
        {repostArrows(progress).map(({ dash, dashOffset, head }, index) => (
          <G key={index}>
            <Path d={LOOP} strokeDasharray={dash} strokeDashoffset={dashOffset} />
            <Path d={head} />
          </G>
        ))}
      </G>
    </Svg>
  );
}
