export interface BuiltinAvatar {
  id: string;
}

/** The faces that everybody can wear, in the order they are offered. */
export const BUILTIN_AVATARS: BuiltinAvatar[] = Array.from({ length: 30 }, (_, index) => ({
  id: `v${String(index + 1).padStart(2, '0')}`,
}));

export function builtinAvatarById(id: string): BuiltinAvatar | null {
  return BUILTIN_AVATARS.find((avatar) => avatar.id === id) ?? null;
}
