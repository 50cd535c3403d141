export interface AccountCalls {}
