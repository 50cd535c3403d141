/** An answer other than success. Its text is shown to the user as it stands. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    text: string,
  ) {
    super(text);
  }
}

export function refuse(status: number, text: string): never {
  throw new Refusal(status, text);
}
