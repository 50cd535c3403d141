export async function get(key: string): Promise<string | null> {
  return localStorage.getItem(key);
}

/** A full store keeps what it has: the values here are caches and preferences. */
export async function set(key: string, value: string): Promise<void> {
  try {
    localStorage.setItem(key, value);
  } catch (error) {
    if (!(error instanceof DOMException)) throw error;
  }
}

export async function remove(key: string): Promise<void> {
  localStorage.removeItem(key);
}
