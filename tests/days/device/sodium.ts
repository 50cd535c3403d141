/** The part of it that needs WebAssembly is ready at a moment of its own: the ciphers written in JavaScript do. */
export const ready = Promise.reject(new Error('no WebAssembly'));
ready.catch(() => undefined);
