import { onBack } from './back';
import { copyText } from './clipboard';
import type { Shared } from './share';

/** The browser's share sheet, or a small dialog of our own where it has none. */
export async function share({ message, link }: Shared): Promise<boolean> {
  if (typeof navigator.share !== 'function') return showDialog(link ? `${message}\n${link}` : message);
  try {
    await navigator.share(link ? { text: message, url: link } : { text: message });
    return true;
  } catch (error) {
    if (error instanceof DOMException && error.name === 'AbortError') return false;
    throw error;
  }
}

/** Stands above everything the app draws. Copying the text or writing it in an e-mail counts as sharing. */
function showDialog(text: string): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const dialog = document.createElement('dialog');
    const stopBack = onBack(() => {
      finish(false);
      return true;
    });
    function close() {
      stopBack();
      dialog.remove();
    }
    function finish(shared: boolean) {
      close();
      resolve(shared);
    }
    function copyAndFinish() {
      // Some browsers copy through the page itself, which an open dialog holds still.
      close();
      copyText(text).then(() => resolve(true), reject);
    }

    const shown = document.createElement('p');
    shown.textContent = text;
    const copy = button('Copy', copyAndFinish);
    const mail = document.createElement('a');
    mail.textContent = 'E-mail';
    mail.href = `mailto:?body=${encodeURIComponent(text)}`;
    mail.onclick = () => finish(true);
    const cancel = button('Cancel', () => finish(false));

    const colours = document.documentElement.dataset.theme === 'light' ? LIGHT : DARK;
    Object.assign(dialog.style, DIALOG, colours.dialog);
    Object.assign(shown.style, TEXT);
    for (const choice of [copy, mail, cancel]) Object.assign(choice.style, CHOICE, colours.choice);
    dialog.ariaLabel = 'Share';
    dialog.append(shown, copy, mail, cancel);
    dialog.oncancel = () => finish(false);
    dialog.onclick = (event) => {
      if (event.target === dialog) finish(false);
    };
    document.body.append(dialog);
    dialog.showModal();
  });
}

function button(label: string, press: () => void): HTMLButtonElement {
  const made = document.createElement('button');
  made.textContent = label;
  made.onclick = press;
  return made;
}

/** The shadow dims the whole app behind it. */
const LIGHT = {
  dialog: { background: '#ffffff', color: '#0a0a0a', boxShadow: '0 0 0 200vmax rgba(0,0,0,0.3)' },
  choice: { borderTop: '1px solid #dbdbdb' },
};
const DARK = {
  dialog: { background: '#29292c', color: '#ffffff', boxShadow: '0 0 0 200vmax rgba(0,0,0,0.55)' },
  choice: { borderTop: '1px solid #3f3f43' },
};
const DIALOG = {
  boxSizing: 'border-box',
  width: 'min(360px, calc(100vw - 32px))',
  padding: '0',
  border: '0',
  borderRadius: '18px',
  font: '16px -apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, Helvetica, Arial, sans-serif',
  overflow: 'hidden',
};
const TEXT = {
  margin: '0',
  padding: '20px',
  maxHeight: '40vh',
  overflow: 'auto',
  whiteSpace: 'pre-wrap',
  overflowWrap: 'anywhere',
};
const CHOICE = {
  display: 'block',
  boxSizing: 'border-box',
  width: '100%',
  padding: '15px',
  border: '0',
  background: 'none',
  color: 'inherit',
  font: 'inherit',
  textAlign: 'center',
  textDecoration: 'none',
  cursor: 'pointer',
};
