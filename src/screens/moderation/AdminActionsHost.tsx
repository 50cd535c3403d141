import { NotBuiltSheet } from '#/components/page/NotBuilt';
import { closeAdminActions, useAdminTarget } from '#/lib/adminSession';

/** What an administrator can do about the person or content that was chosen last. */
export function AdminActionsHost() {
  const target = useAdminTarget();
  return <NotBuiltSheet title="Admin tools" open={target !== null} onClose={closeAdminActions} />;
}
