import { useEffect, useEffectEvent, useState } from 'react';
import { Confirm } from '#/components/overlay/Confirm';
import { Panel } from '#/components/page/Panel';
import { useShown } from '#/components/useShown';
import type { AdminReport } from '#/contract/admin';
import type { Person } from '#/lib/person';
import { showToast } from '#/lib/toastBus';
import type { Session } from '#/sessionStore';
import { social } from '#/social';
import { PeopleTab, usePeople } from './admin/PeopleTab';
import { Chip, Chips } from './admin/pieces';
import { ReportDetail } from './admin/ReportDetail';
import { ReportsTab } from './admin/ReportsTab';
import { SupportTab } from './admin/SupportTab';
import { useReports } from './admin/useReports';
import { useSupportInbox } from './admin/useSupportInbox';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  onOpenProfile: (person: Person) => void;
}

const FAILED_MS = 4_000;

type Tab = 'reports' | 'support' | 'people';
type Question = { kind: 'dismiss' | 'escalate'; report: AdminReport } | { kind: 'delete'; id: string };

/** The administrators' console: reports, messages to the support team, and people. */
export function AdminScreen({ open, onClose, session: { token }, onOpenProfile }: Props) {
  const [tab, setTab] = useState<Tab>('reports');
  const [counts, setCounts] = useState({ reports: 0, support: 0 });
  const [error, setError] = useState('');
  const [question, setQuestion] = useState<Question | null>(null);
  const reloadCounts = () => {
    if (token) social.adminCounts(token).then(setCounts, () => undefined);
  };
  const isShown = useShown(open);
  /** Tells that an action has failed, over all pages when the console is closed by now. */
  const sayFailed = (text: string) => (isShown.current ? setError(text) : showToast(text, FAILED_MS));
  const reports = useReports(token, reloadCounts, setError, sayFailed);
  const inbox = useSupportInbox(open, token, reloadCounts, setError, sayFailed);
  const people = usePeople(token, open && tab === 'people' && !reports.report, setError);

  const startOver = useEffectEvent(() => {
    reports.startOver();
    inbox.choose('pending');
  });
  useEffect(() => {
    // Not within the effect: the page has to slide in first.
    const timer = open ? setTimeout(() => startOver()) : undefined;
    return () => clearTimeout(timer);
  }, [open]);

  const { report } = reports;
  return (
    <Panel
      open={open}
      title={report ? 'Report' : 'Admin'}
      onBack={() => (report ? reports.backToQueue() : onClose())}
    >
      {report ? (
        <ReportDetail
          key={report.id}
          report={report}
          reports={reports}
          error={error}
          onAsk={(kind) => setQuestion({ kind, report })}
        />
      ) : (
        <>
          <Chips>
            <Chip
              label="Reports"
              count={counts.reports}
              selected={tab === 'reports'}
              onPress={() => setTab('reports')}
            />
            <Chip
              label="Support"
              count={counts.support}
              selected={tab === 'support'}
              onPress={() => setTab('support')}
            />
            <Chip label="People" selected={tab === 'people'} onPress={() => setTab('people')} />
          </Chips>
          {tab === 'reports' && <ReportsTab reports={reports} error={error} />}
          {tab === 'support' && (
            <SupportTab
              inbox={inbox}
              error={error}
              onDelete={({ id }) => setQuestion({ kind: 'delete', id })}
            />
          )}
          {tab === 'people' && <PeopleTab found={people} error={error} onOpenProfile={onOpenProfile} />}
        </>
      )}
      <Confirm
        {...textsOf(question)}
        open={question !== null}
        onCancel={() => setQuestion(null)}
        onConfirm={() => {
          setQuestion(null);
          if (question?.kind === 'dismiss') void reports.dismiss(question.report);
          if (question?.kind === 'escalate') void reports.escalate(question.report);
          if (question?.kind === 'delete') void inbox.remove(question.id);
        }}
      />
    </Panel>
  );
}

function textsOf(question: Question | null) {
  if (question?.kind === 'dismiss') {
    return {
      title: 'Dismiss this report?',
      message: 'It will be removed from the queue with no action taken.',
      confirmLabel: 'Dismiss',
    };
  }
  if (question?.kind === 'escalate') {
    return {
      title: `Escalate @${question.report.target}?`,
      message:
        'Only confirm if you believe this report is genuine. The account is banned permanently and immediately, and an NCMEC-ready incident report is generated and emailed to the child safety contact. This cannot be undone.',
      confirmLabel: 'Escalate',
      destructive: true,
    };
  }
  return {
    title: 'Delete this message?',
    message: 'It is removed from your list for good.',
    confirmLabel: 'Delete',
    destructive: true,
  };
}
