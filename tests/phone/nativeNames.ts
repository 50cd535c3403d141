import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';

/** What the Android side of a module has, and whether a call answers at once or by a promise. */
export interface NativeNames {
  functions: Map<string, 'value' | 'promise'>;
  values: Set<string>;
  classes: Map<string, NativeNames>;
  /** Some of its values get their names only when it runs. */
  hasMore: boolean;
}

const ROOT = join(__dirname, '..', '..');
const PACKAGES = join(ROOT, 'node_modules');
const REACT = join(PACKAGES, 'react-native');

/** Every native module of the app by its name, as the Kotlin and Java of its packages declare it. */
export function readNativeNames(): Map<string, NativeNames> {
  const packages = readdirSync(PACKAGES)
    .flatMap((name) =>
      name.startsWith('@') ? readdirSync(join(PACKAGES, name)).map((it) => join(name, it)) : name,
    )
    .map((name) => join(PACKAGES, name))
    .filter((folder) => existsSync(join(folder, 'android')));
  const specs = new Map(
    [join(REACT, 'src', 'private', 'specs_DEPRECATED'), ...packages.map((folder) => join(folder, 'src'))]
      .flatMap((folder) => filesIn(folder, /^Native\w+\.[jt]s$/))
      .map((file) => [basename(file).replace(/\.[jt]s$/, ''), specName(readFileSync(file, 'utf8'))]),
  );
  const modules = new Map<string, NativeNames>();
  const sources = [
    join(REACT, 'ReactAndroid', 'src', 'main', 'java'),
    ...packages.map((folder) => join(folder, 'android', 'src')),
    join(ROOT, 'plugins'),
  ];
  for (const file of sources.flatMap((folder) => filesIn(folder, /\.(kt|java)$/))) {
    const source = readFileSync(file, 'utf8').replace(/^\s*(\/\/|\*|\/\*).*$/gm, '');
    const definition = /ModuleDefinition \{/.exec(source);
    const name = definition
      ? valueOf(/\bName\(("?\w+"?)\)/.exec(source)?.[1], source)
      : /ReactMethod|\bNative\w+Spec\(|extends Native\w+Spec/.test(source) && reactName(source, specs);
    if (!name) continue;
    const found = definition ? expoNames(blockAt(source, definition.index)) : reactNames(source);
    const known = modules.get(name);
    for (const [each, answer] of known?.functions ?? []) found.functions.set(each, answer);
    modules.set(name, found);
  }
  return modules;
}

const filesIn = (folder: string, wanted: RegExp): string[] =>
  existsSync(folder)
    ? readdirSync(folder, { recursive: true, encoding: 'utf8' })
        .filter((file) => wanted.test(basename(file)))
        .map((file) => join(folder, file))
    : [];

const specName = (source: string) =>
  /TurboModuleRegistry\s*\.get\w*<\w+>\(\s*['"](\w+)['"]/.exec(source)?.[1];

/** A module says its own name, or has that of the interface which it implements. */
function reactName(source: string, specs: Map<string, string | undefined>): string | undefined {
  const spec = /\b(Native\w+)Spec\b/.exec(source)?.[1];
  const said = /getName\(\)[^;}]*?return ("?\w+"?);/.exec(source)?.[1];
  return (spec && specs.get(spec)) || valueOf(said, source);
}

/** A text in quotes, or the constant that holds one. */
const valueOf = (written: string | undefined, source: string) =>
  written?.startsWith('"')
    ? written.slice(1, -1)
    : written && new RegExp(`\\b${written}(?:: String)? = "(\\w+)"`).exec(source)?.[1];

function reactNames(source: string): NativeNames {
  const methods =
    /(?:@ReactMethod(?:\(.*\))?|@Override|override)\s+(?:(?:public|final|synchronized) )*(?:fun|[\w<>]+) (\w+)\(([^)]*)\)/g;
  const functions = [...source.matchAll(methods)].map(
    ([, name = '', taken = '']) => [name, /\bPromise\b/.test(taken) ? 'promise' : 'value'] as const,
  );
  // Each has this, made from what it exports as its constants.
  return {
    functions: new Map([...functions, ['getConstants', 'value']]),
    values: new Set(),
    classes: new Map(),
    hasMore: false,
  };
}

function expoNames(source: string): NativeNames {
  const classes = new Map<string, NativeNames>();
  let own = source;
  for (const [opening, name = ''] of source.matchAll(/\b(?:Class|View)\("?(\w+).*\{/g)) {
    const block = blockAt(own, own.indexOf(opening));
    if (opening.startsWith('Class')) classes.set(name, expoNames(block.slice(opening.length)));
    own = own.replace(block, '');
  }
  const declared = own.matchAll(/\b(Static)?(Async|)(Function|Property|Constant)(?:<.*?>)?\(\s*"(\w+)"/g);
  const functions: NativeNames['functions'] = new Map();
  const values = new Set([...own.matchAll(/"(\w+)" to /g)].map(([, name = '']) => name));
  for (const [, , isAsync, kind, name = ''] of declared) {
    if (kind === 'Function') functions.set(name, isAsync ? 'promise' : 'value');
    else values.add(name);
  }
  return { functions, values, classes, hasMore: /\bConstants \{/.test(own) };
}

/** From here to the brace that closes the first one. */
function blockAt(source: string, start: number): string {
  let depth = 0;
  for (let at = source.indexOf('{', start); at < source.length; at += 1) {
    if (source[at] === '{') depth += 1;
    if (source[at] === '}') depth -= 1;
    if (depth === 0) return source.slice(start, at + 1);
  }
  return source.slice(start);
}
