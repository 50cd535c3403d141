/**
 * What this phone or browser has no way to do fails with this error, whatever the capability: a call that
 * answers a promise rejects with it, any other throws it. Calls that only ask (a status, "is it there?")
 * never fail for that reason; they answer no.
 */
export class Unavailable extends Error {
  constructor(what: string) {
    super(`${what} not available here`);
    this.name = 'Unavailable';
  }
}
