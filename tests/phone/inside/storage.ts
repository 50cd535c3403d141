/*
 * Keeps a map of texts in memory and writes it whole to its file at each change.
 */
import { host } from './host';

/** Texts by their names, in a file that outlasts a restart. */
export function kept(file: string) {
  const path = `${host.folder}/${file}`;
  // A file that is missing or empty has no size to speak of and counts as an empty list.
  const saved = host.files.size(path) ? host.text(host.files.read(path), 'utf8') : '[]';
  const texts = new Map<string, string>(JSON.parse(saved) as [string, string][]);
  const save = () => host.files.write(path, JSON.stringify([...texts]));
  return {
    get: (name: string) => texts.get(name),
    names: () => [...texts.keys()],
    set(name: string, text: string) {
      texts.set(name, text);
      save();
    },
    delete(name: string) {
      texts.delete(name);
      save();
    },
  };
}
