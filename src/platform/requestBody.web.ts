import { blobAt } from './fileBlobs';
import type { RequestBody } from './requestBody';

export async function asRequestBody(body: Uint8Array | string): Promise<RequestBody> {
  // A browser sends a blob twice as fast as the bare bytes.
  const prepared =
    typeof body === 'string' ? await blobAt(body) : new Blob([body as Uint8Array<ArrayBuffer>]);
  return { body: prepared, release: () => undefined };
}
