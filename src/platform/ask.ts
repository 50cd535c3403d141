import { exchange, type HttpReply } from './http';

export interface TextRequest {
  method?: string;
  headers?: Record<string, string>;
  body?: string;
  /** In a browser: it outlives the page. */
  keepalive?: boolean;
}

/**
 * Sends a request and answers the whole reply, of any status. The phone's `fetch` can't be trusted with that: a
 * reply that breaks off, or is aborted half way, looks complete there.
 */
export function ask(
  address: string,
  { method = 'GET', headers = {}, body }: TextRequest,
  signal: AbortSignal,
): Promise<HttpReply> {
  return exchange({ method, address, headers, signal }, body ?? null);
}
