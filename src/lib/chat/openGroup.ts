import { createBus } from '../store';

export interface OpenGroupRequest {
  group_id: string;
  name: string;
  avatar_ref: string | null;
}

const requests = createBus<[OpenGroupRequest]>();

/** The last request that the messages page has followed. */
let followed: OpenGroupRequest | null = null;

/** Asks the messages page to open a group's chat. The same record may be sent again while the page still mounts. */
export const emitOpenGroup = requests.emit;
export function onOpenGroup(listener: (request: OpenGroupRequest) => void): () => void {
  return requests.on((request) => {
    if (request === followed) return;
    followed = request;
    listener(request);
  });
}
