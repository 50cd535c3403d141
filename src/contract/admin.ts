export interface AdminCalls {}
