/** Whether a device stays shut because the person, or their system, doesn't allow it. */
export const isRefusal = (error: unknown) =>
  error instanceof DOMException && error.name === 'NotAllowedError';

/** What the person has allowed this page; null in a browser that doesn't tell. */
export async function browserPermission(name: 'microphone' | 'camera'): Promise<PermissionState | null> {
  try {
    return (await navigator.permissions.query({ name: name as PermissionName })).state;
  } catch {
    return null;
  }
}
