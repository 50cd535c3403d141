import { deleteCacheFile, writeCacheFile } from './files';

/** What a request can carry, and the function that tidies up after it. */
export interface RequestBody {
  body: XMLHttpRequestBodyInit;
  release: () => void;
}

/** Names begin anew with each start of the app, so that what a killed one left behind is written over. */
let written = 0;

/**
 * Bytes given to a request would cross to the system as one long Base64 text. From a file the system sends them
 * itself, so bytes in memory go through one.
 */
export async function asRequestBody(body: Uint8Array | string): Promise<RequestBody> {
  if (typeof body === 'string') return { body: fileBody(body), release: () => undefined };
  written += 1;
  const name = `upload_${written}`;
  const release = () => void deleteCacheFile(name).catch(() => undefined);
  return { body: fileBody(await writeCacheFile(name, body, '')), release };
}

/** The phone's requests take a file's address in this form, which the types of browsers don't know. */
function fileBody(uri: string): XMLHttpRequestBodyInit {
  return { uri } as unknown as XMLHttpRequestBodyInit;
}
