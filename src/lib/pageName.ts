import type { PageHeader } from '#/contract';
import { randomBytes } from '#/platform/random';

/** Tabs of one session tell themselves apart by it; each run of the app has another. */
export const PAGE_HEADER: Required<PageHeader> = {
  'X-Page': Array.from(randomBytes(12), (byte) => byte.toString(16).padStart(2, '0')).join(''),
};
