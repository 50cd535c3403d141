/** A story on its way to the server. */
export interface StoryUpload {
  id: number;
  /** Milliseconds. */
  startedAt: number;
  /** 0 to 1. */
  progress: number;
}

/** A voice post of one's own that the server still works on. */
export interface VoiceProcessing {
  id: string;
  /** Milliseconds. */
  startedAt: number;
  stage: string;
  /** 0 to 1. */
  progress: number;
  elapsedSeconds: number;
  done: boolean;
}
