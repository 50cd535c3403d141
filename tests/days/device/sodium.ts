/** It needs WebAssembly, which is ready at a moment of its own: the ciphers written in JavaScript do. */
const ready = Promise.reject(new Error('no WebAssembly'));
ready.catch(() => undefined);

export default { ready };
