/** A browser's bars are its own. */
export function SystemBars(_props: { style: 'light' | 'dark' }) {
  return <></>;
}
