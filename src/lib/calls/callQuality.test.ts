import { expect, test, vi } from 'vitest';
import { GROUP_VIDEO_BPS, tuned, tuneSdp, tuneSenders } from './callQuality';

const AUDIO =
  'stereo=0;sprop-stereo=0;maxaveragebitrate=96000;maxplaybackrate=48000;useinbandfec=1;usedtx=0;cbr=0';
const VIDEO = 'x-google-min-bitrate=1000;x-google-start-bitrate=2500;x-google-max-bitrate=4000';

test('a description asks for good sound and pictures, and is the same when it is tuned again', () => {
  const given = [
    'v=0',
    'a=rtpmap:111 opus/48000/2',
    'a=fmtp:111 minptime=10;useinbandfec=1',
    'a=rtpmap:96 VP8/90000',
    'a=rtcp-fb:96 nack',
    'a=rtpmap:97 rtx/90000',
    'a=fmtp:97 apt=96',
    'a=rtpmap:102 H264/90000',
    'a=fmtp:102 profile-level-id=42001f',
    'a=rtpmap:108 H264/90000',
    'a=fmtp:108 profile-level-id=42e01f;packetization-mode=1',
    '',
  ];
  const wanted = [
    'v=0',
    'a=rtpmap:111 opus/48000/2',
    `a=fmtp:111 minptime=10;${AUDIO}`,
    'a=rtpmap:96 VP8/90000',
    `a=fmtp:96 ${VIDEO}`,
    'a=rtcp-fb:96 nack',
    'a=rtpmap:97 rtx/90000',
    'a=fmtp:97 apt=96',
    'a=rtpmap:102 H264/90000',
    `a=fmtp:102 profile-level-id=42001f;${VIDEO}`,
    'a=rtpmap:108 H264/90000',
    `a=fmtp:108 profile-level-id=42e01f;packetization-mode=1;${VIDEO}`,
    '',
  ].join('\r\n');
  expect(tuneSdp(given.join('\n'))).toBe(wanted);
  expect(tuneSdp(wanted)).toBe(wanted);
  expect(tuned({ type: 'offer', sdp: '' })).toEqual({ type: 'offer', sdp: '' });
});

test('each sender is given its limits, whatever becomes of the others', async () => {
  const sender = (kind: string, parameters: object, fails = false) => ({
    track: { kind },
    getParameters: () => parameters,
    setParameters: vi.fn(async () => {
      if (fails) throw new Error('no');
    }),
  });
  const voice = sender('audio', {}, true);
  const camera = sender('video', { encodings: [{ rid: 'a' }, { rid: 'b' }] });
  const senders = [{ track: null }, voice, camera] as unknown as RTCRtpSender[];
  await tuneSenders({ getSenders: () => senders }, GROUP_VIDEO_BPS);
  expect(voice.setParameters).toHaveBeenCalledWith({ encodings: [{ maxBitrate: 96_000 }] });
  const limits = { maxBitrate: 1_800_000, maxFramerate: 30, scaleResolutionDownBy: 1 };
  expect(camera.setParameters).toHaveBeenCalledWith({ encodings: [{ rid: 'a', ...limits }, { rid: 'b' }] });
  await tuneSenders(null);
});
