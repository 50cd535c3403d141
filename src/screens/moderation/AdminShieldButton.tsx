import { Icon } from '#/components/icons/Icon';
import { Touchable } from '#/components/Touchable';
import { type AdminTarget, openAdminActions, useIsAdmin } from '#/lib/adminSession';

interface Props {
  target: AdminTarget | null;
  color?: string;
}

/** Draws nothing for accounts that aren't administrators. */
export function AdminShieldButton({ target, color = '#fff' }: Props) {
  const isAdmin = useIsAdmin();
  if (!isAdmin || !target) return null;
  return (
    <Touchable label="Admin tools" reach={8} onPress={() => openAdminActions(target)}>
      <Icon name="shield" size={22} color={color} strokeWidth={2} />
    </Touchable>
  );
}
