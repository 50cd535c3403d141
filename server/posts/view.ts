import type { VoicePostRecord } from '#/contract/voice';
import type { Core } from '../core';

/** The post as this viewer gets it; null when it is gone or not for their eyes. */
export function voicePostRecord(_core: Core, _viewer: string, _id: string): VoicePostRecord | null {
  return null;
}
