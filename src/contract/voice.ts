export interface VoiceCalls {}
