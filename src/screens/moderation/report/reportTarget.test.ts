import { expect, test } from 'vitest';
import { reportedKind, whatIsMissing } from './reportTarget';

test('the closest thing that is named is what gets reported', () => {
  expect(reportedKind({ commentId: 'c', postId: 'p' })).toBe('comment');
  expect(reportedKind({ messageId: 'm', person: { username: 'ann' } })).toBe('message');
  expect(reportedKind({ postId: 'p', kind: 'moment' })).toBe('moment');
  expect(reportedKind({ postId: 'p', kind: 'voice' })).toBe('voice');
  expect(reportedKind({ person: { username: 'ann' } })).toBe('account');
});

test('only a report about a child needs no screenshot', () => {
  expect(whatIsMissing({ postId: 'p' }, null, 3)).toBe('Pick a reason first.');
  expect(whatIsMissing({ messageId: 'm' }, 'child_safety', 0)).toBe('');
  expect(whatIsMissing({ messageId: 'm' }, 'spam_or_scam', 0)).toMatch(/of the chat/);
  expect(whatIsMissing({ person: { username: 'ann' } }, 'spam_or_scam', 0)).toMatch(/at least one/);
  expect(whatIsMissing({ person: { username: 'ann' } }, 'spam_or_scam', 1)).toBe('');
});
