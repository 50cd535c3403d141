/*
 * Shows the host's files to the app by address. pathOf turns an address into the plain path that
 * the host takes, and done turns the host's errors into the phone's. Whether something exists is
 * read from size, which tells files, folders and nothing apart.
 */
import { SharedObject } from './expoObjects';
import { host } from './host';

export const pathOf = (address: string): string => decodeURIComponent(address.replace(/^file:\/\//, ''));

/** The machine's errors aren't the phone's own kind. */
function done<T>(run: () => T): T {
  try {
    return run();
  } catch (error) {
    throw new Error((error as Error).message);
  }
}

interface Place {
  uri: string;
}

export class FileSystemFile extends SharedObject {
  uri: string;

  constructor(address: string) {
    super();
    this.uri = address.replace(/\/$/, '');
  }
  private get path() {
    return pathOf(this.uri);
  }
  get exists() {
    // A folder has the size null, so it doesn't count as an existing file.
    return typeof host.files.size(this.path) === 'number';
  }
  get size() {
    return host.files.size(this.path) ?? null;
  }
  delete() {
    done(() => host.files.remove(this.path));
  }
  write(content: string | Uint8Array, options?: { append?: boolean }) {
    done(() => host.files.write(this.path, content, options?.append));
  }
  async bytes() {
    return new Uint8Array(done(() => host.files.read(this.path)));
  }
  async copy(to: Place) {
    done(() => host.files.copy(this.path, pathOf(to.uri)));
  }
  open() {
    // The whole file is read on opening, so the handle doesn't see later writes.
    const bytes = new Uint8Array(done(() => host.files.read(this.path)));
    return {
      size: bytes.length,
      offset: 0,
      readBytes(count: number) {
        // Ten bytes read four at a time give 4, 4, 2 and then none, as slice stops at the end
        // while offset goes on.
        this.offset += count;
        return bytes.slice(this.offset - count, this.offset);
      },
      close: () => undefined,
    };
  }
}

export class FileSystemDirectory extends SharedObject {
  uri: string;

  constructor(address: string) {
    super();
    // Ends the address in exactly one slash, so that listAsRecords can put names right behind it.
    this.uri = address.replace(/\/*$/, '/');
  }
  get exists() {
    return host.files.size(pathOf(this.uri)) === null;
  }
  delete() {
    done(() => host.files.remove(pathOf(this.uri)));
  }
  create() {
    done(() => host.files.makeFolder(pathOf(this.uri)));
  }
  listAsRecords() {
    const entries = done(() => host.files.list(pathOf(this.uri)));
    return [...entries].map(({ name, isDirectory }) => ({ isDirectory, uri: this.uri + name }));
  }
}
