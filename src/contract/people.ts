export interface PeopleCalls {}
