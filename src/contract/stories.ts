export interface StoryCalls {}
