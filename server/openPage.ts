import { escapeHtml } from './web';

/** What a shared link shows to a browser that isn't signed in. */
export function openPage(name: string, handle: string, bio: string): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escapeHtml(name)} on Kivo</title>
<style>
  body { font: 17px/1.5 system-ui, sans-serif; max-width: 28rem; margin: 20vh auto 0; padding: 0 1.5rem; text-align: center }
  a { display: inline-block; margin-top: 1rem; padding: .7rem 1.6rem; border-radius: 2rem; color: #fff; text-decoration: none;
    background: linear-gradient(120deg, #ffb13d, #ff5c7a) }
  p { white-space: pre-line }
  :root { color-scheme: light dark }
</style>
<h1>${escapeHtml(name)}</h1>
<p>${escapeHtml(handle)}</p>
<p>${escapeHtml(bio)}</p>
<a href="/">Open Kivo</a>
</html>`;
}
