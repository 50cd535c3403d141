import type { NativeNames } from '../nativeNames';

export interface Answer {
  status: number;
  headers: Record<string, string>;
  body: Uint8Array;
}

/** What the phone has of the machine that it runs on. Objects from there aren't of the phone's own kinds. */
export interface Host {
  natives: Map<string, NativeNames>;
  /** Where the phone keeps its files. */
  folder: string;
  setTimeout(run: () => void, ms: number): unknown;
  clearTimeout(timer: unknown): void;
  now(): number;
  randomBytes(count: number): Uint8Array;
  utf8(text: string): Uint8Array;
  text(bytes: Uint8Array, encoding: 'utf8' | 'base64'): string;
  files: {
    read(path: string): Uint8Array;
    write(path: string, content: string | Uint8Array, append?: boolean): void;
    copy(from: string, to: string): void;
    remove(path: string): void;
    list(path: string): { name: string; isDirectory: boolean }[];
    /** null for a folder, undefined where nothing is. */
    size(path: string): number | null | undefined;
    makeFolder(path: string): void;
  };
  /** Ends with an answer or the words of an error; the returned function hangs up. */
  request(
    call: { url: string; method: string; headers: [string, string][]; body?: string | Uint8Array },
    done: (answer: Answer | null, error: string) => void,
  ): () => void;
  versions: { reanimated: string; worklets: string };
  atob(text: string): string;
  btoa(text: string): string;
  /** What the microphone and the gallery have to give. */
  voice: string;
  photo: string;
  /** Something that must not happen on a phone. */
  fault(what: string): void;
}

declare global {
  var host: Host;
}

export const { host } = globalThis;
