export interface GroupCalls {}
