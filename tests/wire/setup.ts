import 'fake-indexeddb/auto';

// The client's browser half runs in Node here; these are the parts of a page that it keeps things in.
const kept = new Map<string, string>();
globalThis.localStorage = {
  get length() {
    return kept.size;
  },
  key: (index) => [...kept.keys()][index] ?? null,
  getItem: (key) => kept.get(key) ?? null,
  setItem: (key, value) => void kept.set(key, String(value)),
  removeItem: (key) => void kept.delete(key),
  clear: () => kept.clear(),
};

// What one person does after another never falls into one millisecond, and the server's lists go by the time.
const [send, later] = [globalThis.fetch, globalThis.setTimeout];
globalThis.fetch = async (...call) => {
  await new Promise((resolve) => later(resolve, 2));
  return send(...call);
};
