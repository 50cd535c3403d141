import { createBus } from '../store';

export interface OpenGroupRequest {
  group_id: string;
  name: string;
  avatar_ref: string | null;
}

const requests = createBus<[OpenGroupRequest]>();

/** Asks the messages page to open a group's chat. */
export const emitOpenGroup = requests.emit;
export const onOpenGroup = requests.on;
