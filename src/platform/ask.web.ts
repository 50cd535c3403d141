import type { TextRequest } from './ask';
import type { HttpReply } from './http';

export async function ask(address: string, request: TextRequest, signal: AbortSignal): Promise<HttpReply> {
  const reply = await fetch(address, { ...request, signal });
  return { status: reply.status, text: await reply.text() };
}
