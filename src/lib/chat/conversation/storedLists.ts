/** Reads what is stored of several chats, by their keys. What has another shape keeps nothing else from being sent. */
export function storedLists<Message extends object>(text: string | null): Record<string, Message[]> {
  const lists: Record<string, Message[]> = {};
  for (const [chat, held] of Object.entries(parse(text) ?? {}))
    if (Array.isArray(held)) lists[chat] = held.filter((each) => each && typeof each === 'object');
  return lists;
}

function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return null;
  }
}
