export interface Download {
  status: number;
  bytes: Uint8Array;
}

/** The bytes at an address. Fails when the server says nothing for too long. */
export function download(address: string, silenceMs: number): Promise<Download> {
  return new Promise((resolve, reject) => {
    // The phone's `fetch` tells nothing before all of it is there, and never gives up.
    const running = new XMLHttpRequest();
    let silence: ReturnType<typeof setTimeout> | undefined;
    const heard = () => {
      clearTimeout(silence);
      silence = setTimeout(() => running.abort(), silenceMs);
    };
    const fail = () => {
      clearTimeout(silence);
      reject(new Error('The download broke off'));
    };
    running.open('GET', address);
    running.responseType = 'arraybuffer';
    running.onprogress = heard;
    running.onerror = fail;
    running.onabort = fail;
    running.onload = () => {
      clearTimeout(silence);
      resolve({ status: running.status, bytes: new Uint8Array(running.response as ArrayBuffer) });
    };
    heard();
    running.send();
  });
}
