import type { CDPSession, Page } from '@playwright/test';

const sessions = new WeakMap<Page, Promise<CDPSession>>();

interface Node {
  nodeId: string;
  childIds?: string[];
  ignored: boolean;
  name?: { value: string };
  properties?: { name: string; value: { value?: unknown } }[];
}

/** The names of all that opens something, in the order in which a screen reader comes to them. */
export async function readAloud(page: Page): Promise<string[]> {
  const reply = await (await devtools(page)).send('Accessibility.getFullAXTree');
  const nodes = reply.nodes as Node[];
  const byId = new Map(nodes.map((node) => [node.nodeId, node]));
  const namesIn = ({ name, properties = [], childIds = [] }: Node): string[] => [
    ...(properties.some((each) => each.name === 'hasPopup') ? [name?.value ?? ''] : []),
    ...childIds.flatMap((id) => namesIn(byId.get(id)!)),
  ];
  return namesIn(nodes[0]!);
}

/** The browser's own protocol, one session a page: what a second one sets would not undo what the first one did. */
export function devtools(page: Page): Promise<CDPSession> {
  const session = sessions.get(page) ?? page.context().newCDPSession(page);
  sessions.set(page, session);
  return session;
}
