import type { ChatSceneRecord } from '../types';

export const second: ChatSceneRecord[] = [];
