export interface CallCalls {}
