import { useId, useState, type ReactNode } from 'react';
import { StyleSheet, Text, View, type GestureResponderEvent, type LayoutChangeEvent } from 'react-native';
import Svg, { Circle, Defs, G, Line, LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import { useTheme } from '#/components/theme';
import { BRAND_A, BRAND_B } from '#/lib/brand';
import { steppable } from '#/platform/keys';
import { fmtCount, fmtDuration, wholePercent } from './formats';
import { clampTo, localWeek } from './series';

/** A chart's measured width, and the point that a finger has chosen, which stays chosen afterwards. */
function useReading(indexAt: (x: number, width: number) => number, length: number) {
  const [width, setWidth] = useState(0);
  const [index, setIndex] = useState<number | null>(null);
  const read = ({ nativeEvent }: GestureResponderEvent) => {
    if (width > 0 && length > 0) setIndex(clampTo(indexAt(nativeEvent.locationX, width), length));
  };
  return {
    width,
    index: index === null || length === 0 ? null : clampTo(index, length),
    length,
    step: (by: number) => setIndex((held) => clampTo((held ?? -1) + by, length)),
    props: {
      onLayout: (event: LayoutChangeEvent) => setWidth(event.nativeEvent.layout.width),
      onStartShouldSetResponder: () => true,
      onMoveShouldSetResponder: () => true,
      onResponderTerminationRequest: () => false,
      onResponderGrant: read,
      onResponderMove: read,
    },
  };
}

interface FrameProps {
  text: string;
  height: number;
  reading: ReturnType<typeof useReading>;
  children: ReactNode;
}

function Frame({ text, height, reading, children }: FrameProps) {
  const theme = useTheme();
  return (
    <View style={styles.chart}>
      <Text accessibilityLiveRegion="polite" style={[styles.reading, { color: theme.text2 }]}>
        {text}
      </Text>
      <View
        {...reading.props}
        {...steppable(reading.step)}
        accessible
        accessibilityRole="adjustable"
        accessibilityLabel="Chart"
        aria-valuemin={1}
        aria-valuemax={Math.max(1, reading.length)}
        aria-valuenow={(reading.index ?? 0) + 1}
        aria-valuetext={text}
        style={[styles.area, { height }]}
      >
        {reading.width > 0 && (
          <Svg width={reading.width} height={height} style={styles.drawing}>
            {children}
          </Svg>
        )}
      </View>
    </View>
  );
}

interface BarsProps {
  data: readonly number[];
  height?: number;
  labelFor?: (index: number) => string;
  unit?: string;
  color?: string;
}

export function Bars({ data, height = 90, labelFor, unit = 'views', color = BRAND_B }: BarsProps) {
  const theme = useTheme();
  const count = Math.max(1, data.length);
  const gap = count > 40 ? 1.5 : 3;
  const widthOf = (whole: number) => Math.max(1.5, (whole - gap * (count - 1)) / count);
  const reading = useReading((x, whole) => Math.floor(x / (widthOf(whole) + gap)), count);
  const { width, index } = reading;
  const bar = widthOf(width);
  const top = Math.max(1, ...data);
  const text =
    index === null
      ? 'Tap a bar to see it'
      : `${labelFor?.(index) ?? ''}  ·  ${fmtCount(data[index])} ${unit}`;
  return (
    <Frame text={text} height={height} reading={reading}>
      <Rect x={0} y={height - 1} width={width} height={1} fill={theme.hairline} />
      {data.map((value, at) => {
        if (value <= 0) return null;
        const tall = Math.max(3, (value / top) * (height - 4));
        return (
          <Rect
            key={at}
            x={at * (bar + gap)}
            y={height - tall}
            width={bar}
            height={tall}
            rx={Math.min(2, bar / 2)}
            fill={color}
            opacity={index === null || index === at ? 1 : 0.35}
          />
        );
      })}
    </Frame>
  );
}

type Point = readonly [x: number, y: number];
const pathOf = (points: readonly Point[]) =>
  points.map(([x, y], at) => `${at ? 'L' : 'M'}${x.toFixed(1)} ${y.toFixed(1)}`).join('');

function Selected({ point, height }: { point: Point | undefined; height: number }) {
  const theme = useTheme();
  if (!point) return null;
  const [x, y] = point;
  return (
    <G>
      <Line x1={x} y1={0} x2={x} y2={height} stroke={theme.text3} strokeWidth={1} strokeDasharray="3 3" />
      <Circle cx={x} cy={y} r={5} fill={BRAND_B} stroke={theme.bg} strokeWidth={2} />
    </G>
  );
}

interface AreaProps {
  data: readonly number[];
  height?: number;
  labelFor: (index: number) => string;
  unit?: string;
  fmt?: (value: number) => string;
}

export function Area({ data, height = 130, labelFor, unit = '', fmt = fmtCount }: AreaProps) {
  const theme = useTheme();
  const [line, fill] = [useId(), useId()];
  const last = data.length - 1;
  const reading = useReading((x, whole) => Math.round((x / whole) * last), data.length);
  const { width, index } = reading;
  const top = Math.max(1, ...data);
  const points = data.map((value, at): Point => [
    last === 0 ? width / 2 : (at / last) * width,
    height - 6 - (value / top) * (height - 16),
  ]);
  const [first, end] = [points[0], points.at(-1)];
  const text =
    index === null
      ? 'Touch the chart to read it'
      : `${labelFor(index)}  ·  ${fmt(data[index] ?? 0)}${unit && ` ${unit}`}`;
  return (
    <Frame text={text} height={height} reading={reading}>
      <Defs>
        <LinearGradient id={line} x1="0" y1="0" x2="1" y2="0">
          <Stop offset="0" stopColor={BRAND_A} />
          <Stop offset="1" stopColor={BRAND_B} />
        </LinearGradient>
        <Fading id={fill} opacity={0.32} />
      </Defs>
      <Rect x={0} y={height - 1} width={width} height={1} fill={theme.hairline} />
      {first && end && (
        <>
          <Path d={`${pathOf(points)}L${end[0]} ${height}L${first[0]} ${height}Z`} fill={`url(#${fill})`} />
          <Path
            d={pathOf(points)}
            fill="none"
            // A flat line has no height for a gradient to run in.
            stroke={first[1] === end[1] ? BRAND_B : `url(#${line})`}
            strokeWidth={2}
            strokeLinejoin="round"
            strokeLinecap="round"
          />
          {/* A line of one point can't be seen. */}
          {last === 0 && <Circle cx={first[0]} cy={first[1]} r={4} fill={BRAND_B} />}
          <Selected point={index === null ? undefined : points[index]} height={height} />
        </>
      )}
    </Frame>
  );
}

function Fading({ id, opacity }: { id: string; opacity: number }) {
  return (
    <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
      <Stop offset="0" stopColor={BRAND_B} stopOpacity={opacity} />
      <Stop offset="1" stopColor={BRAND_B} stopOpacity={0} />
    </LinearGradient>
  );
}

interface RetentionProps {
  curve: readonly number[];
  duration: number | null | undefined;
  drop: { at_s: number; until_s: number } | null | undefined;
}

const RETENTION_H = 150;

/** How many of the audience were still there, from the post's start to its end. */
export function Retention({ curve, duration, drop }: RetentionProps) {
  const theme = useTheme();
  const fill = useId();
  const last = Math.max(1, curve.length - 1);
  const reading = useReading((x, whole) => Math.round((x / whole) * (curve.length - 1)), curve.length);
  const { width, index } = reading;
  const level = (value: number) => 8 + (1 - Math.min(1, value)) * 134;
  const points = curve.map((value, at): Point => [(at / last) * width, level(value)]);
  const text =
    index === null
      ? 'Touch the curve to see who was still watching'
      : `At ${fmtDuration((index / last) * (duration || 0))}  ·  ${wholePercent(curve[index])} still watching`;
  return (
    <>
      <Frame text={text} height={RETENTION_H} reading={reading}>
        <Defs>
          <Fading id={fill} opacity={0.3} />
        </Defs>
        {[0, 0.5, 1].map((value) => (
          <Rect key={value} x={0} y={level(value)} width={width} height={1} fill={theme.hairline} />
        ))}
        {drop && duration ? (
          <Rect
            x={(drop.at_s / duration) * width}
            y={0}
            width={Math.max(2, ((drop.until_s - drop.at_s) / duration) * width)}
            height={RETENTION_H}
            fill={theme.text3}
            opacity={0.18}
          />
        ) : null}
        <Path d={`${pathOf(points)}L${width} ${RETENTION_H}L0 ${RETENTION_H}Z`} fill={`url(#${fill})`} />
        <Path d={pathOf(points)} fill="none" stroke={BRAND_B} strokeWidth={2} strokeLinejoin="round" />
        <Selected point={index === null ? undefined : points[index]} height={RETENTION_H} />
      </Frame>
      <View style={styles.axis}>
        {['0:00', '100% at top · 0% at bottom', fmtDuration(duration)].map((label) => (
          <Text key={label} style={[styles.small, { color: theme.text3 }]}>
            {label}
          </Text>
        ))}
      </View>
    </>
  );
}

const DAYS = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'];
const HOURS = ['12am', '6am', '12pm', '6pm', '11pm'];
const DAY_W = 34;

/** At which hours the post's viewers use the app, in the phone's own time. */
export function ActiveHeat({ gridUtc }: { gridUtc: readonly (readonly number[])[] }) {
  const theme = useTheme();
  const [width, setWidth] = useState(0);
  const week = localWeek(gridUtc, -new Date().getTimezoneOffset());
  const top = Math.max(1, ...week.flat());
  if (week.flat().every((count) => count === 0)) {
    return <Text style={[styles.none, { color: theme.text2 }]}>Not enough activity yet.</Text>;
  }
  const cell = (width - DAY_W) / 24 - 1.5;
  return (
    <View onLayout={(event) => setWidth(event.nativeEvent.layout.width)} style={styles.chart}>
      {width > 0 &&
        week.map((hours, day) => (
          <View key={DAYS[day]} style={styles.day}>
            <Text style={[styles.small, styles.dayName, { color: theme.text2 }]}>{DAYS[day]}</Text>
            {hours.map((count, hour) => (
              <View
                key={hour}
                style={[
                  styles.cell,
                  { width: cell },
                  count > 0
                    ? { backgroundColor: BRAND_B, opacity: 0.18 + (0.82 * count) / top }
                    : { backgroundColor: theme.hairline },
                ]}
              />
            ))}
          </View>
        ))}
      <View style={[styles.axis, styles.hours]}>
        {HOURS.map((label) => (
          <Text key={label} style={[styles.small, { color: theme.text3 }]}>
            {label}
          </Text>
        ))}
      </View>
      <Text style={[styles.small, styles.note, { color: theme.text3 }]}>
        Darker = more of your viewers active then (your time zone, last 28 days).
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  chart: { marginTop: 10 },
  reading: { fontSize: 12, lineHeight: 18, height: 18, fontVariant: ['tabular-nums'] },
  area: { marginTop: 6 },
  // The chosen point stands out at the edges.
  drawing: { pointerEvents: 'none', overflow: 'visible' },
  axis: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 5 },
  small: { fontSize: 11 },
  none: { fontSize: 13.5, marginTop: 10 },
  day: { flexDirection: 'row', alignItems: 'center', gap: 1.5, marginBottom: 2 },
  dayName: { width: DAY_W - 1.5 },
  cell: { height: 14, borderRadius: 2 },
  hours: { marginLeft: DAY_W },
  note: { lineHeight: 16, marginTop: 8 },
});
