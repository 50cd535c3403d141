import { createBus } from '../store';

export interface OpenGroupRequest {
  group_id: string;
  name: string;
  avatar_ref: string | null;
}

const requests = createBus<[OpenGroupRequest]>();

/** The last request that the messages page has followed. */
let followed: OpenGroupRequest | null = null;

/**
 * Asks the messages page to open a group's chat. As the page may still be mounting, the same record may be sent again:
 * it is followed once.
 */
export const emitOpenGroup = requests.emit;
export function onOpenGroup(listener: (request: OpenGroupRequest) => void): () => void {
  return requests.on((request) => {
    if (request === followed) return;
    followed = request;
    listener(request);
  });
}
