import { HIGH_QUALITY, type Recorder } from '#/platform/recorder';

/** One reading of the recorder's level, and one new live bar. */
export const METER_MS = 70;
export const LOWEST_BAR = 0.14;
/** How voices are recorded: one channel, with a level to draw. */
export const VOICE_REC_OPTS = { ...HIGH_QUALITY, numberOfChannels: 1, isMeteringEnabled: true };

const WINDOW = 30;
const CALIBRATION = 8;
const STEADY_DB = 1.5;
const SILENT_COUNT = 12;
const STEADY_COUNT = 45;

/** Turns readings in dB into levels from 0 to 1, whatever the microphone's own range is. null: nothing to show yet. */
export function createNormaliser(random = Math.random) {
  let floor = -50;
  let ceiling = -20;
  let recent: number[] = [];
  let calibrated = false;
  let count = 0;
  let seen = false;

  const spread = () => Math.max(...recent) - Math.min(...recent);
  const remember = (reading: number) => {
    recent = [...recent, reading].slice(-WINDOW);
  };
  /** Some recorders tell no level, or always the same; the bars move all the same. */
  const swell = () => {
    const phase = 0.21 * count;
    return Math.min(
      1,
      0.32 + 0.3 * Math.abs(Math.sin(phase)) + 0.28 * Math.abs(Math.sin(2.3 * phase + 1)) * random(),
    );
  };

  return (given: number | null): number | null => {
    count += 1;
    const reading = given !== null && Number.isFinite(given) ? given : null;
    seen ||= reading !== null;

    if (!calibrated && ((!seen && count > SILENT_COUNT) || count > STEADY_COUNT)) {
      if (reading === null) return swell();
      remember(reading);
      if (spread() <= STEADY_DB) return swell();
      calibrated = true;
    } else if (reading === null) return null;
    else {
      remember(reading);
      calibrated ||= recent.length >= CALIBRATION && spread() > STEADY_DB;
      if (!calibrated) return 0;
    }

    ceiling += (reading - ceiling) * (reading > ceiling ? 0.5 : 0.015);
    floor += reading < floor ? (reading - floor) * 0.5 : (Math.min(reading, ceiling - 10) - floor) * 0.02;
    const gate = floor + 3.5;
    const above = (reading - gate) / Math.max(6, ceiling - gate);
    return above <= 0 ? 0 : Math.min(1, above ** 0.8);
  };
}

export function readLevel(recorder: Recorder | null | undefined): number | null {
  try {
    return recorder?.status().metering ?? null;
  } catch {
    return null;
  }
}

/** The bars of a finished take, from the levels that were measured while it was recorded. */
export function shapeFromLevels(levels: readonly number[] | null | undefined, count = 44): number[] {
  const total = levels?.length ?? 0;
  return Array.from({ length: count }, (_, bar) => {
    const start = Math.floor((bar * total) / count);
    const end = Math.max(start + 1, Math.floor(((bar + 1) * total) / count));
    return Math.max(LOWEST_BAR, ...(levels ?? []).slice(start, end));
  });
}
