import type { Nothing } from './index';

/** A device's public key, Base64 of 32 bytes. */
export interface DeviceKey {
  device_id: string;
  key: string;
}

export interface KeyCalls {
  '/keys/publish': { body: DeviceKey; reply: Nothing };
  /** By user id. */
  '/keys/get': { body: { user_ids: string[] }; reply: { keys: Record<string, DeviceKey[]> } };
  '/keys/revoke': { body: { device_id: string }; reply: Nothing };
}
