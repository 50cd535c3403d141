// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { CommentItem } from '#/lib/comments/threads';
import { VoiceCommentBubble } from './VoiceCommentBubble';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('#/components/voice/VoiceNoteBar', () => ({ VoiceNoteBar: () => null }));

test('a comment in which nobody speaks says so when its words are asked for', async () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  const comment = { id: 'c', media_id: 'm', text: '' } as CommentItem;
  const transcribe = async () => ({ auto_caption: '' });
  await act(async () =>
    root.render(<VoiceCommentBubble {...{ comment, transcribe }} token="t" onTranscribed={vi.fn()} />),
  );
  const button = page.querySelector<HTMLElement>('[role=button]')!;
  expect(button.textContent).toBe('Transcribe');
  await act(async () => button.click());
  expect(page.textContent).toContain('No words');
});
