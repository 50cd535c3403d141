import { SheetRow } from '#/components/sheets/SheetRow';
import { openAdminActions, useIsAdmin, type AdminTarget } from '#/lib/adminSession';

interface Props {
  target: AdminTarget | null;
  /** Closes the sheet that the row is in. */
  onBefore?: () => void;
  title?: string;
}

/** Draws nothing for accounts that aren't administrators. */
export function AdminSheetRow({ target, onBefore, title = 'Admin tools…' }: Props) {
  const isAdmin = useIsAdmin();
  if (!isAdmin || !target) return null;
  function open(chosen: AdminTarget) {
    onBefore?.();
    openAdminActions(chosen);
  }
  return (
    <SheetRow
      icon="shield"
      title={title}
      sub="Remove it, restrict or suspend the person"
      onPress={() => open(target)}
    />
  );
}
