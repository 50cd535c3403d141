import type { Page } from '@playwright/test';

/** From now on the person refuses the microphone and the camera; else the browser has made-up ones and allows them. */
export const refuseDevices = (page: Page) => withoutDevices(page, 'NotAllowedError', 'denied');

/** From now on nothing is plugged in. */
export const removeDevices = (page: Page) => withoutDevices(page, 'NotFoundError', 'prompt');

function withoutDevices(page: Page, ...reason: [error: string, state: PermissionState]): Promise<void> {
  return page.evaluate(([error, state]) => {
    const refuse = () => Promise.reject(new DOMException('In the words of the browser', error));
    Object.assign(navigator.mediaDevices, { getUserMedia: refuse });
    Object.assign(navigator.permissions, { query: async () => ({ state }) });
  }, reason);
}

/** From now on the browser asks for the microphone and the camera. Answers what allows them. */
export async function askForDevices(page: Page): Promise<() => Promise<void>> {
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    const allowed = new Promise<void>((allow) => Object.assign(window, { allow }));
    mediaDevices.getUserMedia = (wanted) => allowed.then(() => open(wanted));
    Object.assign(navigator.permissions, { query: async () => ({ state: 'prompt' }) });
  });
  return () => page.evaluate(() => (window as unknown as { allow(): void }).allow());
}

/** Answers what unplugs the microphone that the page opened last, if it did so after this was asked for. */
export async function watchMicrophone(page: Page): Promise<() => Promise<void>> {
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (wanted) => {
      const stream = await open(wanted);
      Object.assign(window, { unplug: () => stream.getTracks().forEach((track) => track.stop()) });
      return stream;
    };
  });
  return () => page.evaluate(() => (window as unknown as { unplug(): void }).unplug());
}
