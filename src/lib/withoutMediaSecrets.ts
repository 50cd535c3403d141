/** For `JSON.stringify`: plain storage must not hold what opens encrypted media. */
export function withoutMediaSecrets(field: string, value: unknown): unknown {
  if (field === 'media_secret') return undefined;
  if ((field !== 'meta' && field !== 'pmeta') || typeof value !== 'object' || value === null) return value;
  return { ...value, mk: undefined, mp: undefined };
}
