import { createBus } from '../store';

export interface OpenGroupRequest {
  group_id: string;
  name: string;
  avatar_ref: string | null;
}

const requests = createBus<[OpenGroupRequest]>();
let chatOpen = false;

/** Asks the messages page to open a group's chat. */
export const emitOpenGroup = requests.emit;
export const onOpenGroup = requests.on;

/** Whether a group's chat lies over the messages page; it then takes the back button itself. */
export const isGroupChatOpen = () => chatOpen;
export function setGroupChatOpen(open: boolean): void {
  chatOpen = open;
}
