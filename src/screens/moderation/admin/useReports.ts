import { useRef, useState } from 'react';
import type { AdminReport, AdminReportDetail, EscalationResult } from '#/contract/admin';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
import { social } from '#/social';

/** The queue of open reports and the one that is being read. The queue changes by being loaded again only. */
export function useReports(
  token: string,
  reloadCounts: () => void,
  setError: (text: string) => void,
  sayFailed: (text: string) => void,
) {
  const [queue, setQueue] = useState<AdminReport[] | null>(null);
  /** Why the queue isn't there. Not the console's own text, which the next load of anything removes. */
  const [failure, setFailure] = useState('');
  const [report, setReport] = useState<AdminReport | null>(null);
  const [detail, setDetail] = useState<AdminReportDetail | null>(null);
  const [escalation, setEscalation] = useState<EscalationResult | null>(null);
  const { busy, run } = useAction();
  /** The id of the report on show: an action must not hit the person of another one. */
  const shown = useRef<string | null>(null);

  /** Counts the loads: an older answer would bring back what was dealt with since. */
  const loads = useRef(0);

  async function load() {
    if (!token) return;
    const mine = ++loads.current;
    setError('');
    try {
      const reply = await social.adminReports(token);
      if (mine !== loads.current) return;
      setQueue(reply.reports ?? []);
      setFailure('');
    } catch (reason) {
      if (mine !== loads.current) return;
      const text = errorText(reason, 'Could not load reports');
      setError(text);
      setFailure(text);
      setQueue([]);
    }
    reloadCounts();
  }
  async function open(next: AdminReport) {
    shown.current = next.id;
    setReport(next);
    setDetail(null);
    setError('');
    const isShown = () => shown.current === next.id;
    try {
      const reply = await social.adminReportDetail(token, next.id);
      if (isShown()) setDetail(reply);
    } catch (failure) {
      if (isShown()) setError(errorText(failure, 'Could not open that report'));
    }
  }
  function close() {
    shown.current = null;
    setReport(null);
    setDetail(null);
  }
  function backToQueue() {
    close();
    void load();
  }
  /** Leads back to the queue, unless another report has been opened meanwhile. */
  function done(id: string) {
    if (shown.current === id || shown.current === null) backToQueue();
  }
  const act = (id: string, work: () => Promise<void>) =>
    run(async () => {
      try {
        await work();
        done(id);
      } catch (failure) {
        const tell = shown.current === id ? sayFailed : showToast;
        tell(errorText(failure, 'That didn’t work'));
        // Another administrator may have been first.
        void social.adminReportDetail(token, id).then(
          (now) => shown.current === id && setDetail(now),
          () => undefined,
        );
      }
    });

  return {
    queue,
    failure,
    report,
    detail,
    escalation,
    busy,
    load,
    open,
    backToQueue,
    done,
    /** Called at each opening of the console. */
    startOver() {
      close();
      setQueue(null);
      void load();
    },
    refresh: () => void (report && shown.current === report.id && open(report)),
    dropEscalation: () => setEscalation(null),
    dismiss: ({ id }: AdminReport) =>
      act(id, async () => {
        await social.adminResolve(token, id);
        showToast('Dismissed');
      }),
    escalate: ({ id }: AdminReport) =>
      act(id, async () => setEscalation(await social.adminEscalateCsae(token, id))),
  };
}

export type Reports = ReturnType<typeof useReports>;
