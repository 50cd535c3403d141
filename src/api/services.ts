import type { Body } from '#/contract';
import { post } from './request';

/** Presence, push, time in the app, and the assistant's automatic replies. */
export const services = {
  presencePing: (token: string) => post('/presence/ping', { token }),
  presenceOffline: (token: string) => post('/presence/offline', { token }),
  presence: (token: string) => post('/presence', { token }),
  missedEvents: (token: string, shown: Body<'/poll/missed'>) => post('/poll/missed', { ...shown, token }),

  pushRegister: (token: string, pushToken: string, platform: Body<'/push/register'>['platform']) =>
    post('/push/register', { token, expo_token: pushToken, platform }),
  pushUnregister: (token: string, pushToken: string) =>
    post('/push/unregister', { token, expo_token: pushToken }),

  /** Days are the phone's own, "YYYY-MM-DD". */
  usageLog: (token: string, seconds: number, day: string) => post('/usage/log', { token, seconds, day }),
  usageSummary: (token: string, today: string) => post('/usage/summary', { token, today }),

  pemmoAutoReplies: (token: string) => post('/pemmo/autoreply/list', { token }),
  /** `sender_id`: whose message is being answered. */
  pemmoAutoReplyFire: (token: string, trigger: string, sender_id: string, sent_at: number) =>
    post('/pemmo/autoreply/fire', { token, trigger, sender_id, sent_at }),
};
