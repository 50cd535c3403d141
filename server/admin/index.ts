import type { Core, Family } from '../core';
import { refuse } from '../refusal';
import type { SignedIn } from '../route';
import { accounts } from './accounts';
import { supportInbox } from './inbox';
import { measures } from './measures';
import { queue } from './queue';

export const admin: Family = {
  steps: [
    {
      name: 'admin: measures',
      sql: `
        -- who took which measure against whom, and the report that led to it
        CREATE TABLE measures (
          id INTEGER PRIMARY KEY AUTOINCREMENT,
          admin_id TEXT NOT NULL,
          target_id TEXT NOT NULL,
          kind TEXT NOT NULL,
          reason TEXT NOT NULL,
          report_id TEXT,
          taken_at REAL NOT NULL
        );
      `,
    },
  ],
  routes(core) {
    const asAdmin: Core = { ...core, ...adminRoutes(core) };
    queue(asAdmin);
    measures(asAdmin);
    accounts(asAdmin);
    supportInbox(asAdmin);
  },
};

/** Asks each time: the right can be taken away while the console is open. */
function adminRoutes({ route, slowRoute }: Core): Pick<Core, 'route' | 'slowRoute'> {
  const refuseOthers = ({ me }: Pick<SignedIn<'/admin/counts'>, 'me'>) => {
    if (me.is_admin !== 1) refuse(403, 'Only administrators can do that');
  };
  return {
    route: (path, handler) =>
      route(path, (call: SignedIn<typeof path>) => {
        refuseOthers(call);
        return handler(call);
      }),
    slowRoute: (path, handler) =>
      slowRoute(path, async (call: SignedIn<typeof path>) => {
        refuseOthers(call);
        return handler(call);
      }),
  };
}
