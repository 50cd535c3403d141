export interface MomentCalls {}
