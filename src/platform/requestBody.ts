import { File, Paths } from 'expo-file-system';
import { randomBytes } from './random';

/** What a request can carry, and the function that tidies up after it. */
export interface RequestBody {
  body: XMLHttpRequestBodyInit;
  release: () => void;
}

/**
 * Bytes given to a request would cross to the system as one long Base64 text. From a file the system sends them
 * itself, so bytes in memory go through one.
 */
export async function asRequestBody(body: Uint8Array | string): Promise<RequestBody> {
  if (typeof body === 'string') return { body: fileBody(body), release: () => undefined };
  const name = Array.from(randomBytes(8), (byte) => byte.toString(16).padStart(2, '0')).join('');
  const file = new File(Paths.cache, `upload_${name}`);
  file.write(body);
  return {
    body: fileBody(file.uri),
    release: () => {
      if (file.exists) file.delete();
    },
  };
}

/** The phone's requests take a file's address in this form, which the types of browsers don't know. */
function fileBody(uri: string): XMLHttpRequestBodyInit {
  return { uri } as unknown as XMLHttpRequestBodyInit;
}
