/** The browser's database, for the browser halves of this folder. */
const NAME = 'kivo';
const STORES = ['keys', 'secrets', 'documents'] as const;

let opening: Promise<IDBDatabase> | null = null;

/** Runs one request in a transaction of its own; done when its change is on disk. */
export async function inStore<T>(
  name: (typeof STORES)[number],
  mode: 'readonly' | 'readwrite',
  request: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const database = await open();
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(name, mode);
    const asked = request(transaction.objectStore(name));
    // Safari may freeze a page that is left before it hears of the result: nobody could open the store until it is gone.
    transaction.commit?.();
    // Its private windows refuse files, and then tell of such a transaction that it is complete.
    asked.onerror = () => reject(asked.error);
    transaction.oncomplete = () => resolve(asked.result);
    transaction.onabort = () => reject(transaction.error);
  });
}

function open(): Promise<IDBDatabase> {
  opening ??= new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(NAME, 1);
    request.onupgradeneeded = () => STORES.forEach((store) => request.result.createObjectStore(store));
    request.onerror = () => reject(request.error);
    request.onsuccess = () => {
      const database = request.result;
      database.onclose = () => (opening = null);
      database.onversionchange = () => {
        database.close();
        opening = null;
      };
      resolve(database);
    };
  }).catch((error: unknown) => {
    opening = null;
    throw error;
  });
  return opening;
}
