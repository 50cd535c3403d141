export interface KeyCalls {}
