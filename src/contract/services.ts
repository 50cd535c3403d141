import type { Nothing } from './index';
import type { UserSummary } from './user';

/** A WebRTC server entry. */
export interface IceServer {
  urls: string | string[];
  username?: string;
  credential?: string;
}

export interface OnlineFriend extends UserSummary {
  online: boolean;
}

/** Time with the app open. Days are the phone's own, "YYYY-MM-DD". */
export interface UsageSummary {
  /** Seven days, today last. */
  days: UsageDay[];
  today_seconds: number;
  week_avg_seconds: number;
  /** How many days the average covers. */
  avg_days: number;
}

export interface UsageDay {
  day: string;
  seconds: number;
}

/** A message holding `trigger`, lower case, is answered by the assistant. */
export interface AutoReplyRule {
  trigger: string;
}

/** Body of POST /pemmo/chat/stream, which answers a stream of `AssistantEvent`s. */
export interface AssistantQuestion {
  text: string;
  reply_to: string | null;
  shared: unknown;
}

export type AssistantEvent = { type: 'chunk'; text: string } | { type: 'done' };

export interface ServiceCalls {
  '/turn/credentials': { body: object; reply: { servers: IceServer[] } };
  '/debug/timing': { body: { kind: string; steps: object }; reply: Nothing };

  '/presence': { body: object; reply: { friends: OnlineFriend[] } };
  '/presence/ping': { body: object; reply: Nothing };
  '/presence/offline': { body: object; reply: Nothing };

  /** `expo_token`: the device's push token. */
  '/push/register': { body: { expo_token: string; platform: 'android' | 'web' }; reply: Nothing };
  '/push/unregister': { body: { expo_token: string }; reply: Nothing };

  '/usage/log': { body: UsageDay; reply: Nothing };
  '/usage/summary': { body: { today: string }; reply: UsageSummary };

  '/pemmo/autoreply/list': { body: object; reply: { rules: AutoReplyRule[] } };
  '/pemmo/autoreply/fire': {
    /** `sent_at`: the message's time. Each message is answered once, however many apps ask. */
    body: { trigger: string; sender_id: string; sent_at: number };
    reply: { ok: boolean; reply: string };
  };
}
