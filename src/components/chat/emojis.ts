import { HEART } from '#/lib/chat/likes';

export const QUICK_EMOJIS = ['👍', '😂', HEART, '😢', '😮'] as const;
