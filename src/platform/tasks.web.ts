import type { TaskInput } from './tasks';
import { Unavailable } from './unavailable';

/** Nothing of a page runs once it is closed. */
export function defineTask(_name: string, _run: (input: TaskInput) => Promise<void>): void {
  throw new Unavailable('Background tasks are');
}

export function isTaskDefined(_name: string): boolean {
  return false;
}

export async function isTaskRegistered(_name: string): Promise<boolean> {
  return false;
}

export async function repeatTask(_name: string, _everyMinutes: number): Promise<void> {
  throw new Unavailable('Background tasks are');
}
