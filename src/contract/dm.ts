export interface DmCalls {}
