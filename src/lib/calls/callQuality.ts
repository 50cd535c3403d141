const AUDIO =
  'stereo=0;sprop-stereo=0;maxaveragebitrate=96000;maxplaybackrate=48000;useinbandfec=1;usedtx=0;cbr=0';
const VIDEO = 'x-google-min-bitrate=1000;x-google-start-bitrate=2500;x-google-max-bitrate=4000';
const CODECS = new Map([
  ['opus', AUDIO],
  ['vp8', VIDEO],
  ['vp9', VIDEO],
  ['h264', VIDEO],
  ['av1', VIDEO],
]);

const AUDIO_BPS = 96_000;
const VIDEO_BPS = 4_000_000;
/** Each member of a group sends to all others. */
export const GROUP_VIDEO_BPS = 1_800_000;
const FRAME_RATE = 30;

/** Asks for good sound and sharp pictures in a description of our own media. */
export function tuneSdp(sdp: string): string {
  if (typeof sdp !== 'string' || !sdp) return sdp;
  const lines = sdp.split(/\r?\n/);
  for (const line of [...lines]) {
    const [, payload, codec = ''] = /^a=rtpmap:(\d+) ([\w-]+)\//.exec(line) ?? [];
    const wanted = CODECS.get(codec.toLowerCase());
    if (payload && wanted) setParameters(lines, payload, wanted);
  }
  return lines.join('\r\n');
}

function setParameters(lines: string[], payload: string, wanted: string): void {
  const head = `a=fmtp:${payload} `;
  const at = lines.findIndex((line) => line.startsWith(head));
  if (at < 0) {
    const codec = lines.findIndex((line) => line.startsWith(`a=rtpmap:${payload} `));
    lines.splice(codec + 1, 0, head + wanted);
    return;
  }
  const names = new Set(wanted.split(';').map(nameOf));
  const kept = lines[at]!.slice(head.length)
    .split(';')
    .filter((piece) => piece && !names.has(nameOf(piece)));
  lines[at] = head + [...kept, wanted].join(';');
}

const nameOf = (piece: string) => piece.split('=', 1)[0]!.trim();

export function tuned<T extends RTCSessionDescriptionInit>(description: T): T {
  if (!description?.sdp) return description;
  return { type: description.type, sdp: tuneSdp(description.sdp) } as T;
}

/** Raises what a connection may send. A sender that refuses stays as it was. */
export async function tuneSenders(
  connection: Pick<RTCPeerConnection, 'getSenders'> | null,
  videoBps = VIDEO_BPS,
): Promise<void> {
  for (const sender of connection?.getSenders() ?? []) {
    if (sender.track) await tuneSender(sender, sender.track.kind, videoBps).catch(() => undefined);
  }
}

async function tuneSender(sender: RTCRtpSender, kind: string, videoBps: number): Promise<void> {
  const parameters = sender.getParameters();
  if (!parameters.encodings?.length) parameters.encodings = [{}];
  const limits =
    kind === 'video'
      ? { maxBitrate: videoBps, maxFramerate: FRAME_RATE, scaleResolutionDownBy: 1 }
      : { maxBitrate: AUDIO_BPS };
  Object.assign(parameters.encodings[0]!, limits);
  await sender.setParameters(parameters);
}
