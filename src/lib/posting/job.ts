import { useSyncExternalStore } from 'react';
import type { UploadReply } from '#/contract/media';
import { uploadMediaExact, type UploadProgress } from '#/media';
import type { UploadAsset } from '#/media/mime';
import { accountInForce, tokenInForce } from '../accountInForce';
import { errorText } from '../errorText';
import { onServerBack } from '../serverBack';
import { createBus } from '../store';
import { CANCELLED, newPublication, onAccountLeft, type Publication } from './publication';

/** How far a post is on its way. Each change is a new record. */
export interface PostingJob<Post> {
  id: string;
  stage: string;
  /** 0 to 1. */
  progress: number;
  /** Bytes. */
  sent: number;
  total: number;
  /** Bytes a second; null until it can be told. */
  rate: number | null;
  /** Milliseconds. */
  startedAt: number;
  elapsedSeconds: number;
  etaSeconds: number | null;
  done: boolean;
  error: string | null;
  /** A try has failed, perhaps only for want of an answer: its author may believe that it isn't out. */
  hasFailed?: boolean;
  /** As the server answered it. */
  post: Post | null;
}

/** What the work on one post may use. */
export interface PostingRun<Post> {
  token: string;
  publish: Publication['publish'];
  /** Sends a file; one that an earlier try has sent isn't sent again. */
  upload: (asset: UploadAsset, onProgress?: (progress: UploadProgress) => void) => Promise<UploadReply>;
  /** Whether a try has sent the file. */
  has: (uri: string) => boolean;
  report: (changes: Partial<PostingJob<Post>>) => void;
}

interface Kind<Request, Post> {
  /** Ids begin with it. */
  prefix: string;
  firstStage: string;
  /** The stage at which a retry begins if files are there already. */
  laterStage: string;
  failure: string;
  /** A new post leaves the ones before it on their way. Otherwise it takes their place. */
  sideBySide?: boolean;
  work: (request: Request, run: PostingRun<Post>) => Promise<Post>;
  /** What stands for the server's answer if nothing of it is needed: then no post is sent again just to get it. */
  arrived?: Post;
  /** Called once, when a post is published or given up. */
  over?: (request: Request) => void;
}

/** Posts of one kind that go up behind the app. Each account of the phone sees only its own, and of those the newest. */
export interface Posting<Request, Post> {
  start: (request: Request) => void;
  /** Tries again after a failure, with the files that are there already. */
  retry: () => void;
  /** The same, with a request that differs this time. */
  retryWith: (change: (request: Request) => Request) => void;
  /** Takes the post on show away. An earlier one that is still there is shown again. */
  clear: () => void;
  /** The same for a failed post that isn't wanted any more: if it may be public, it is taken back, too. */
  discard: () => void;
  get: () => PostingJob<Post> | null;
  subscribe: (listener: () => void) => () => void;
}

interface Held<Request, Post> {
  request: Request;
  job: PostingJob<Post>;
  publication: Publication;
  uploaded: Map<string, UploadReply>;
  /** To be called when the post is published or given up. */
  letGo: () => void;
}

export function createPosting<Request extends { token: string }, Post>(
  kind: Kind<Request, Post>,
): Posting<Request, Post> {
  /** By account, the newest last. */
  const jobs = new Map<string | null, readonly Held<Request, Post>[]>();
  const changed = createBus();
  const all = (owner: string | null) => jobs.get(owner) ?? [];
  const newest = () => all(accountInForce.get()).at(-1);

  function report(owner: string | null, held: Held<Request, Post>, changes: Partial<PostingJob<Post>>): void {
    if (!all(owner).includes(held)) return;
    const elapsedSeconds = (Date.now() - held.job.startedAt) / 1000;
    held.job = { ...held.job, elapsedSeconds, ...changes };
    changed.emit();
  }

  function finish(owner: string | null, held: Held<Request, Post>, post: Post): void {
    // Behind a newer post nobody would see that this one is done, and put it away. Unless it is news, it goes.
    if (all(owner).at(-1) !== held && !held.job.hasFailed) drop(owner, held);
    report(owner, held, { progress: 1, done: true, error: null, post, etaSeconds: 0 });
    held.letGo();
  }

  function begin(owner: string | null, held: Held<Request, Post>): void {
    const isWanted = () => all(owner).includes(held);
    const run: PostingRun<Post> = {
      token: held.request.token,
      publish: held.publication.publish,
      has: (uri) => held.uploaded.has(uri),
      report: (changes) => report(owner, held, changes),
      async upload(asset, onProgress) {
        const there = held.uploaded.get(asset.uri);
        if (there) return there;
        const reply = await uploadMediaExact(run.token, asset, onProgress, () => !isWanted());
        held.uploaded.set(asset.uri, reply);
        if (!isWanted()) throw new Error(CANCELLED);
        return reply;
      },
    };
    kind.work(held.request, run).then(
      (post) => finish(owner, held, post),
      (error: unknown) => {
        const text = errorText(error, kind.failure);
        if (!text.includes(CANCELLED)) report(owner, held, { error: text, hasFailed: true });
      },
    );
  }

  function drop(owner: string | null, held: Held<Request, Post> | undefined): void {
    held?.letGo();
    jobs.set(
      owner,
      all(owner).filter((each) => each !== held),
    );
  }

  onAccountLeft((owner) => {
    for (const held of all(owner)) drop(owner, held);
    changed.emit();
  });

  function again(owner: string | null, held: Held<Request, Post>): void {
    const stage = held.uploaded.size > 0 ? kind.laterStage : kind.firstStage;
    held.job = { ...held.job, error: null, stage };
    changed.emit();
    begin(owner, held);
  }

  /** Perhaps only the answer was lost, and the post is out. The server gives the answer again if it is needed. */
  async function look(owner: string | null, held: Held<Request, Post>): Promise<void> {
    const { job, publication } = held;
    if (!job.error || !(await publication.hasArrived())) return;
    // Its author may have tried again or discarded it meanwhile.
    if (held.job !== job || !all(owner).includes(held)) return;
    if (kind.arrived) finish(owner, held, kind.arrived);
    else again(owner, held);
  }
  onServerBack(() => {
    for (const [owner, helds] of jobs) for (const held of helds) look(owner, held).catch(() => undefined);
  });

  function retryWith(change: (request: Request) => Request): void {
    const owner = accountInForce.get();
    const held = newest();
    if (!held?.job.error) return;
    // It may have failed because its session had ended.
    held.request = { ...change(held.request), token: tokenInForce.get() ?? held.request.token };
    again(owner, held);
  }

  function clear(): void {
    drop(accountInForce.get(), newest());
    changed.emit();
  }

  return {
    start(request) {
      const owner = accountInForce.get();
      const startedAt = Date.now();
      if (!kind.sideBySide) drop(owner, newest());
      const publication = newPublication();
      let isOver = false;
      const held: Held<Request, Post> = {
        request,
        publication,
        uploaded: new Map(),
        letGo() {
          if (isOver) return;
          isOver = true;
          publication.end();
          kind.over?.(request);
        },
        job: {
          id: `${kind.prefix}-${startedAt}`,
          stage: kind.firstStage,
          progress: 0,
          sent: 0,
          total: 0,
          rate: null,
          startedAt,
          elapsedSeconds: 0,
          etaSeconds: null,
          done: false,
          error: null,
          post: null,
        },
      };
      jobs.set(owner, [...all(owner), held]);
      changed.emit();
      begin(owner, held);
    },
    retry: () => retryWith((request) => request),
    retryWith,
    clear,
    discard() {
      newest()?.publication.giveUp();
      clear();
    },
    get: () => newest()?.job ?? null,
    subscribe(listener) {
      const stops = [changed.on(listener), accountInForce.subscribe(listener)];
      return () => stops.forEach((stop) => stop());
    },
  };
}

export function usePosting<Post>({
  get,
  subscribe,
}: Pick<Posting<never, Post>, 'get' | 'subscribe'>): PostingJob<Post> | null {
  return useSyncExternalStore(subscribe, get, get);
}
