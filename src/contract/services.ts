export interface ServiceCalls {}
