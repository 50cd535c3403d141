/*
 * Lays a dimmed sheet over its parent while a voice is being recorded, with a microphone, the
 * running time and two buttons. The phase in the take engine's store opens and closes it, so a
 * caller only passes the engine in and keeps the cover mounted. Cancel goes straight to the
 * engine's `discard`, while keeping the take is left to the caller through `onKeep`. `isCovering`
 * is the one test for being open, exported so that others can step aside by the same rule.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useOwnFocus } from '#/components/page/useOwnFocus';
import { Touchable } from '#/components/Touchable';
import { useStore } from '#/lib/store';
import { fmtMs } from '#/lib/voice/audio';
import type { TakeEngine, TakeState } from '#/lib/voice/take';
import { BrandDisc } from './controls';

interface Props {
  engine: TakeEngine;
  line: string;
  /** The button that keeps what was recorded. */
  keep: string;
  onKeep: () => void;
  /** How much of the page beneath it hides. */
  dim?: number;
}

/** False while the microphone is still being asked for. */
export const isCovering = ({ phase }: TakeState) => phase === 'recording';

/** Covers the page while a voice is recorded. */
export function RecordingCover({ engine, line, keep, onKeep, dim = 0.55 }: Props) {
  const state = useStore(engine.state);
  const isOpen = isCovering(state);
  // Stands before the early return because hooks must run in the same order in each render; this
  // way it is also told when the cover closes.
  const cover = useOwnFocus(isOpen);
  if (!isOpen) return null;
  return (
    <View ref={cover} tabIndex={-1} style={[styles.cover, { backgroundColor: `rgba(0,0,0,${dim})` }]}>
      <BrandDisc size={104}>
        <Icon name="mic" size={44} color="#fff" />
      </BrandDisc>
      <Text style={styles.time}>{fmtMs(state.seconds * 1000)}</Text>
      <Text style={styles.line}>{line}</Text>
      <View style={styles.buttons}>
        <Touchable onPress={engine.discard} style={[styles.button, styles.cancel]}>
          <Text style={[styles.text, styles.cancelText]}>Cancel</Text>
        </Touchable>
        <Touchable onPress={onKeep} style={styles.button}>
          <Text style={styles.text}>{keep}</Text>
        </Touchable>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 14,
  },
  time: { marginTop: 10, color: '#ffffff', fontSize: 44, fontWeight: '700', fontVariant: ['tabular-nums'] },
  line: { color: 'rgba(255,255,255,0.85)', fontSize: 16 },
  buttons: { flexDirection: 'row', gap: 14, marginTop: 22 },
  button: {
    width: 120,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#ffffff',
  },
  cancel: { backgroundColor: 'rgba(255,255,255,0.2)' },
  text: { color: '#000000', fontSize: 16, fontWeight: '700' },
  cancelText: { color: '#ffffff' },
});
