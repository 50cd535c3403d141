/** File names are made from ids that come from elsewhere. A name never leads out of its folder. */
export function checkFileName(name: string): string {
  if (!/^[A-Za-z0-9_-][A-Za-z0-9._-]*$/.test(name))
    throw new Error(`Not a file name: ${JSON.stringify(name)}`);
  return name;
}
