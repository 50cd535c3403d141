/*
 * Hands toasts to the day's device and drops announcements.
 */
import type * as toasts from '#/lib/toastBus';

declare const device: { toast(text: string): void };

export const announce: typeof toasts.announce = () => undefined;
export const showToast: typeof toasts.showToast = (text) => device.toast(text);
