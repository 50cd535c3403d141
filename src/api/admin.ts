import type { Body } from '#/contract';
import type { AdminStanding, TakedownKind } from '#/contract/admin';
import type { Named } from '#/contract/user';
import { post } from './request';

const targeted = ({ username, user_id }: Named) => ({ target: username, ...(user_id && { user_id }) });

/** The administrators' console. */
export const admin = {
  adminCounts: (token: string) => post('/admin/counts', { token }),
  adminReports: (token: string, status: Body<'/admin/reports'>['status'] = 'open') =>
    post('/admin/reports', { token, status }),
  adminReportDetail: (token: string, report_id: string) => post('/admin/report/detail', { token, report_id }),
  adminResolve: (token: string, report_id: string, status: 'dismissed' = 'dismissed') =>
    post('/admin/report/resolve', { token, report_id, status }),
  adminEscalateCsae: (token: string, report_id: string) => post('/admin/escalate_csae', { token, report_id }),
  adminTakedown: (token: string, kind: TakedownKind, id: string, reason = '') =>
    post('/admin/takedown', { token, kind, id, reason }),
  adminRestrict: (
    token: string,
    whom: Named,
    hours: number,
    reason: string,
    report_id: string | null = null,
    seen?: AdminStanding,
  ) => post('/admin/restrict', { token, ...targeted(whom), hours, reason, report_id, seen }),
  adminLiftRestriction: (token: string, whom: Named, seen?: AdminStanding) =>
    post('/admin/restrict', { token, ...targeted(whom), lift: true, seen }),
  /** `on` false lifts the suspension. */
  adminSuspend: (
    token: string,
    whom: Named,
    reason = '',
    on = true,
    report_id: string | null = null,
    seen?: AdminStanding,
  ) => post('/admin/suspend', { token, ...targeted(whom), reason, on, report_id, seen }),
  adminUser: (token: string, whom: Named) => post('/admin/user', { token, ...targeted(whom) }),
  /** `offset`: how many rows are there already. */
  adminUsers: (token: string, q = '', filter: Body<'/admin/users'>['filter'] = 'all', offset = 0) =>
    post('/admin/users', { token, q, filter, offset }),
  adminSupport: (token: string, box: Body<'/admin/support/list'>['box'] = 'pending') =>
    post('/admin/support/list', { token, box }),
  adminSupportReply: (token: string, id: string, text: string) =>
    post('/admin/support/reply', { token, id, text }),
  adminSupportDelete: (token: string, id: string) => post('/admin/support/delete', { token, id }),
};
