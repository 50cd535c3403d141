export interface NoteCalls {}
