import * as BackgroundTask from 'expo-background-task';
import * as TaskManager from 'expo-task-manager';
import { AppRegistry, LogBox } from 'react-native';

export interface TaskInput {
  data: unknown;
  error: unknown;
}

/** As the package calls it. */
const TIMER_TASK = 'expo-task-manager';
let keepsTimers = false;

/**
 * Names a piece of work that the system may run while the app is closed. It must be defined on every start of the
 * logic, before anything is drawn. A task that fails (rejects) is reported as failed, any other as done.
 */
export function defineTask(name: string, run: (input: TaskInput) => Promise<void>): void {
  TaskManager.defineTask(name, ({ data, error }) =>
    run({ data, error }).then(
      () => BackgroundTask.BackgroundTaskResult.Success,
      () => BackgroundTask.BackgroundTaskResult.Failed,
    ),
  );
  if (!keepsTimers) keepTimers();
  keepsTimers = true;
}

/**
 * Behind other apps timers run only during such a task. The package starts one with the first piece of work and ends
 * it after the last, but what it has registered says at once that all is done. It does so when it is first used, and
 * the last to register counts.
 */
function keepTimers(): void {
  LogBox.ignoreLogs([`called multiple times for same key '${TIMER_TASK}'`]);
  AppRegistry.registerHeadlessTask(TIMER_TASK, () => () => new Promise<void>(() => undefined));
}

export function isTaskDefined(name: string): boolean {
  return TaskManager.isTaskDefined(name);
}

/** Whether the system has the task on its list, for pushes or for times. */
export function isTaskRegistered(name: string): Promise<boolean> {
  return TaskManager.isTaskRegisteredAsync(name);
}

/** Has the system run a defined task now and then, never more often than this. */
export function repeatTask(name: string, everyMinutes: number): Promise<void> {
  return BackgroundTask.registerTaskAsync(name, { minimumInterval: everyMinutes });
}
