import { blobAt } from './fileBlobs';
import type { RequestBody } from './requestBody';

export async function asRequestBody(body: Uint8Array | string): Promise<RequestBody> {
  const prepared = typeof body === 'string' ? await blobAt(body) : (body as Uint8Array<ArrayBuffer>);
  return { body: prepared, release: () => undefined };
}
