export interface NotificationCalls {}
