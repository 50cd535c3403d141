// A sealed file is the magic, then chunks that are sealed one by one. The nonce of a chunk is the file's prefix,
// the chunk's number and whether it is the last, so that none can be moved, cut off or added.
export const FILE_MAGIC = 'KIVOEM01';
export const CHUNK = 65_536;
export const TAG_BYTES = 16;
export const PREFIX_BYTES = 19;

export function nonceOf(prefix: Uint8Array, index: number, chunks: number): Uint8Array {
  const nonce = new Uint8Array(24);
  nonce.set(prefix);
  new DataView(nonce.buffer).setUint32(PREFIX_BYTES, index);
  nonce[23] = index === chunks - 1 ? 1 : 0;
  return nonce;
}
