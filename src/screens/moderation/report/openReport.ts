import { createStore, useStore } from '#/lib/store';
import type { ReportTarget } from './reportTarget';

export interface OpenReport extends ReportTarget {
  /** It was sent, and its page closes. */
  onReported?: () => void;
}

const opened = createStore<OpenReport | null>(null);

/** Opens the page over all others. It hangs on none of them: what it was opened from may close or go meanwhile. */
export const openReport = (report: OpenReport) => opened.set(report);
export const closeReport = () => opened.set(null);
export const useReport = () => useStore(opened);
export const isReporting = () => opened.get() !== null;
