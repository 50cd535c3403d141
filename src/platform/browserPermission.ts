/** What the person has allowed this page; null in a browser that doesn't tell. */
export async function browserPermission(name: 'microphone' | 'camera'): Promise<PermissionState | null> {
  try {
    return (await navigator.permissions.query({ name: name as PermissionName })).state;
  } catch {
    return null;
  }
}
