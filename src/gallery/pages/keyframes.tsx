import { useEffect, useMemo, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { type Clock, type KeyframeTable, KeyframeView, createClock } from '#/platform/keyframes';
import { SvgPicture } from '#/platform/picture';
import type { GalleryPage } from '../types';

const STEPS = 40;
const LEAF =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="-20 -20 40 40"><defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1">' +
  '<stop offset="0" stop-color="#ffd166"/><stop offset="1" stop-color="#ef476f"/></linearGradient></defs>' +
  '<path d="M0 -18 C14 -8 12 10 0 18 C-12 10 -14 -8 0 -18 Z" fill="url(#g)"/><path d="M0 -14 V16" stroke="#fff" stroke-width="1.5"/></svg>';

/** Leaves that fall, swing, turn, breathe and fade: every property at work. */
function Many() {
  const clocks = useMemo(
    () => [6000, 9000, 13000].map((duration) => createClock({ duration, endless: true })),
    [],
  );
  const tables = useMemo(() => Array.from({ length: 60 }, (_, index) => fall(index / 60)), []);
  useEffect(() => {
    clocks.forEach((clock) => clock.start());
    return () => clocks.forEach((clock) => clock.stop());
  }, [clocks]);
  return (
    <View style={styles.sky}>
      {tables.map((table, index) => (
        <KeyframeView key={index} clock={clocks[index % 3] as Clock} table={table} style={styles.leaf}>
          <SvgPicture xml={LEAF} width={36} height={36} />
        </KeyframeView>
      ))}
    </View>
  );
}

function fall(phase: number): KeyframeTable {
  const offsets = Array.from({ length: STEPS + 1 }, (_, step) => step / STEPS);
  const along = (value: (swing: number, t: number) => number) =>
    offsets.map((t) => value(Math.sin((t + phase) * Math.PI * 2), t));
  return {
    offsets,
    x: along((swing) => phase * 320 + swing * 24),
    y: along((_, t) => -40 + t * 560),
    rotation: along((swing, t) => swing * 40 + t * 360),
    scale: along((swing) => 1 + swing * 0.15),
    scaleX: along((swing) => 1 - swing * 0.2),
    opacity: along((_, t) => Math.min(1, 6 * t, 6 * (1 - t))),
  };
}

const ACROSS: KeyframeTable = { offsets: [0, 1], x: [0, 300], rotation: [0, 720] };
const SHORT: KeyframeTable = { offsets: [0.5, 2], x: [0, 300], rotation: 45 };

/** Two views on one clock; the second comes late. */
function Controls() {
  const [run] = useState(() => createClock({ duration: 15_000 }));
  const [joined, setJoined] = useState(false);
  const [table, setTable] = useState(ACROSS);
  const buttons = {
    Start: run.start,
    Stop: run.stop,
    End: run.finish,
    Join: () => setJoined(!joined),
    Swap: () => setTable(table === ACROSS ? SHORT : ACROSS),
  };
  return (
    <View style={styles.track}>
      {[true, joined].map(
        (shown, index) =>
          shown && (
            <KeyframeView key={index} clock={run} table={table} style={styles.box}>
              <View testID={index === 0 ? 'first' : 'late'} style={styles.mark} />
            </KeyframeView>
          ),
      )}
      <KeyframeView pose={{ x: 150, y: 10, rotation: 45, scale: 0.5, opacity: 0.5 }} style={styles.box}>
        <View style={styles.mark} />
      </KeyframeView>
      <View style={styles.buttons}>
        {Object.entries(buttons).map(([name, press]) => (
          <Pressable key={name} accessibilityRole="button" onPress={press}>
            <Text style={styles.button}>{name}</Text>
          </Pressable>
        ))}
      </View>
    </View>
  );
}

export const page: GalleryPage = {
  title: 'keyframes',
  items: [
    { name: 'one clock', draw: Controls },
    { name: 'many pieces', draw: Many },
  ],
};

const styles = StyleSheet.create({
  sky: { height: 500, backgroundColor: '#153243', overflow: 'hidden' },
  leaf: { position: 'absolute' },
  track: { height: 120 },
  box: { position: 'absolute', width: 40, height: 40 },
  mark: { width: 40, height: 40, borderRadius: 8, backgroundColor: '#4a90ff' },
  buttons: { flexDirection: 'row', gap: 8, marginTop: 70 },
  button: { color: '#4a90ff', padding: 10 },
});
