import { runTaskOnPush } from '#/platform/push';
import { defineTask, isTaskDefined, type TaskInput } from '#/platform/tasks';

export const BG_NOTIF_TASK = 'kivo-bg-notification';

let refused = false;

/** Has the system run this for every push that comes while the app is closed. */
export function setupBgPush(run: (input: TaskInput) => Promise<void>): void {
  try {
    if (!isTaskDefined(BG_NOTIF_TASK)) defineTask(BG_NOTIF_TASK, run);
    runTaskOnPush(BG_NOTIF_TASK).catch(() => (refused = true));
  } catch {
    // A browser has no such tasks.
  }
}

export function bgPushRefused(): boolean {
  return refused;
}
