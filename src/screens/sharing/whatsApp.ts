import { canOpenLink, openLink } from '#/platform/links';

/** "" when it has opened, else what went wrong. */
export async function openWhatsApp(text: string): Promise<string> {
  const address = `whatsapp://send?text=${encodeURIComponent(text)}`;
  try {
    if (!(await canOpenLink(address))) return "WhatsApp isn't installed";
    await openLink(address);
    return '';
  } catch {
    return "Couldn't open WhatsApp";
  }
}
