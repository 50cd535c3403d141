import type { Page } from '@playwright/test';

/** From now on the person refuses the microphone and the camera; else the browser has made-up ones and allows them. */
export async function refuseDevices(page: Page): Promise<void> {
  await page.evaluate(() => {
    const refuse = () => Promise.reject(new DOMException('Permission denied', 'NotAllowedError'));
    Object.assign(navigator.mediaDevices, { getUserMedia: refuse });
    Object.assign(navigator.permissions, { query: async () => ({ state: 'denied' }) });
  });
}
