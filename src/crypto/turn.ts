/** Lets the interface draw and answer touches before work goes on. */
export function nextTurn(): Promise<void> {
  return pause(0);
}

export function pause(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}
