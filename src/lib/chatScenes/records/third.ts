import type { ChatSceneRecord } from '../types';

export const third: ChatSceneRecord[] = [];
