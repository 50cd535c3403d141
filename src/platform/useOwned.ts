import { useEffect, useMemo } from 'react';

const leaving = new WeakMap<object, ReturnType<typeof setTimeout>>();

/**
 * A player or recorder that lives as long as the calling component: `make` runs once, and again whenever `key`
 * changes; the one before is released.
 */
export function useOwned<T extends { release(): void }>(
  make: () => T,
  key: string | number | null = null,
): T {
  // eslint-disable-next-line react-hooks/exhaustive-deps -- `make` may be new at every drawing, only `key` counts.
  const owned = useMemo(() => make(), [key]);
  useEffect(() => {
    clearTimeout(leaving.get(owned));
    return () => {
      // React may run an effect's end and its start again for one and the same component.
      leaving.set(
        owned,
        setTimeout(() => owned.release(), 0),
      );
    };
  }, [owned]);
  return owned;
}
