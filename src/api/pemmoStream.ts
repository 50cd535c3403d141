import { sessionAddress } from '#/config';
import type { AssistantEvent, AssistantQuestion } from '#/contract/services';
import { stream } from '#/platform/http';
import { notifyAuthExpired } from './request';

export interface AssistantListener {
  onChunk: (text: string) => void;
  onDone: (event: Extract<AssistantEvent, { type: 'done' }>) => void;
  /** With a text fit to show. */
  onError: (message: string) => void;
  /** A post or other thing that the question is about. */
  shared?: unknown;
}

/** Asks the assistant and hands its answer over as it is written. Answers a function that stops it. */
export function pemmoChatStream(
  token: string,
  text: string,
  reply_to: string | null | undefined,
  { onChunk, onDone, onError, shared = null }: AssistantListener,
): () => void {
  const stop = new AbortController();
  let done = false;
  const read = eventReader((event) => {
    if (stop.signal.aborted) return;
    if (event.type === 'chunk') onChunk(event.text || '');
    if (event.type !== 'done') return;
    done = true;
    onDone(event);
  });
  const fail = (message: string) => {
    if (!stop.signal.aborted) onError(message);
  };

  const question: AssistantQuestion = { text, reply_to: reply_to ?? null, shared };
  const ask = async () =>
    stream({
      address: sessionAddress('/pemmo/chat/stream', token),
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ token, ...question }),
      onText: read,
      signal: stop.signal,
    });
  ask().then(
    ({ status }) => {
      if (status === 401) notifyAuthExpired();
      if (status >= 400) fail(`Something went wrong (${status})`);
      else if (!done) fail("Pemmo's reply got cut off — try again?");
    },
    () => fail("Couldn't reach Pemmo — try again?"),
  );
  return () => stop.abort();
}

/** Takes a reply in pieces of any length; an event is complete with its blank line. */
function eventReader(onEvent: (event: AssistantEvent) => void): (text: string) => void {
  let buffer = '';
  return (text) => {
    buffer += text;
    for (let end = buffer.indexOf('\n\n'); end !== -1; end = buffer.indexOf('\n\n')) {
      const event = parseEvent(buffer.slice(0, end));
      buffer = buffer.slice(end + 2);
      if (event) onEvent(event);
    }
  };
}

function parseEvent(block: string): AssistantEvent | null {
  const line = block.split('\n').find((it) => it.startsWith('data:'));
  try {
    return line ? (JSON.parse(line.slice('data:'.length)) as AssistantEvent | null) : null;
  } catch {
    return null;
  }
}
