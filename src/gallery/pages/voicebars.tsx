/*
 * Plays, records and draws voice notes. The first item needs no recording, since it builds a WAV
 * file in memory and plays it from a blob URL. The second runs a recording engine whose phase
 * picks the buttons, and each take sent becomes a playable bar above them. The last is a still
 * picture of the bars at half progress.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { useTheme } from '#/components/theme';
import { RecordingPill } from '#/components/voice/RecordingPill';
import { VoiceBars } from '#/components/voice/VoiceBars';
import { VoiceNoteBar } from '#/components/voice/VoiceNoteBar';
import { useStore } from '#/lib/store';
import { useTake } from '#/lib/voice/useTake';
import { inBothThemes } from '../inBothThemes';
import type { GalleryPage } from '../types';

/** Nine seconds of a rising tone, made here. */
function tone(): string {
  const rate = 8000;
  const samples = rate * 9;
  // A header of 44 bytes, then one byte per sample: 9 s at 8000 a second make 72,000, so 72,044 in
  // all.
  const wav = new DataView(new ArrayBuffer(44 + samples));
  const text = (at: number, word: string) =>
    [...word].forEach((sign, index) => wav.setUint8(at + index, sign.charCodeAt(0)));
  text(0, 'RIFF');
  // Counts the bytes after this field, hence 36 of header plus the samples. WAV numbers are
  // little-endian, which is what true asks for; DataView would write big-endian without it.
  wav.setUint32(4, 36 + samples, true);
  text(8, 'WAVEfmt ');
  wav.setUint32(16, 16, true);
  wav.setUint16(20, 1, true);
  wav.setUint16(22, 1, true);
  wav.setUint32(24, rate, true);
  // Bytes per second. It equals the sample rate only because there is one channel of 8 bits; more
  // channels or bits would change this field, the block size after it and the length of the data.
  wav.setUint32(28, rate, true);
  wav.setUint16(32, 1, true);
  wav.setUint16(34, 8, true);
  text(36, 'data');
  wav.setUint32(40, samples, true);
  // Eight-bit samples are unsigned with silence at 128, so the wave swings between 88 and 168. The
  // factor grows with i, which makes the pitch rise, from about 32 Hz to about 108.
  for (let i = 0; i < samples; i += 1)
    wav.setUint8(44 + i, 128 + 40 * Math.sin((i * (200 + i / 300)) / rate));
  return URL.createObjectURL(new Blob([wav], { type: 'audio/wav' }));
}

function Notes() {
  const theme = useTheme();
  // Passes the function itself, so React calls it on the first render only; tone() would build
  // another file and blob URL on every render.
  const [uri] = useState(tone);
  return (
    <View style={{ gap: 8 }}>
      <VoiceNoteBar uri={uri} durationSec={9} seed="first" t={theme} />
      <VoiceNoteBar uri={uri} seed="second" width={260} t={theme} />
    </View>
  );
}

/** As in a chat: a tap on "Send" takes what was said so far, and the next recording may begin at once. */
function Sending() {
  const theme = useTheme();
  const engine = useTake({ longest: 300, shortest: 0.7 }, true);
  const { phase } = useStore(engine.state);
  const [sent, setSent] = useState<{ uri: string; seconds: number }[]>([]);
  async function send() {
    // Takes the recording at the moment of the tap, before any waiting; its file follows as a
    // promise. Without a take there is nothing to add.
    const outgoing = engine.handOver();
    if (!outgoing) return;
    const { uri } = await outgoing.file;
    // Another take may have been added while this one awaited its file, so the list is extended
    // from its latest state and not from the one this call captured.
    setSent((before) => [...before, { uri, seconds: outgoing.seconds }]);
  }
  return (
    <View style={{ gap: 8 }}>
      {sent.map(({ uri, seconds }) => (
        <VoiceNoteBar key={uri} uri={uri} durationSec={seconds} seed={uri} t={theme} />
      ))}
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8, height: 44 }}>
        {phase === 'empty' ? (
          <IconButton icon="mic" label="Record" ground={theme.fill} onPress={() => void engine.start()} />
        ) : (
          <>
            <IconButton icon="trash" label="Discard" color={theme.notify} onPress={engine.discard} />
            <RecordingPill engine={engine} />
            <IconButton icon="send" label="Send" color={theme.primary} onPress={() => void send()} />
          </>
        )}
      </View>
    </View>
  );
}

/**
 * Recording is drawn without inBothThemes, so a single Sending with one engine is mounted.
 */
export const page: GalleryPage = {
  title: 'voicebars',
  items: [
    { name: 'voice notes', draw: inBothThemes(Notes) },
    { name: 'recording and sending', draw: () => <Sending /> },
    { name: 'bars of a story', draw: () => <VoiceBars seed="s" bars={34} progress={0.5} playing /> },
  ],
};
