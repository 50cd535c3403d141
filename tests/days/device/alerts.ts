/*
 * Passes an alert's title and buttons to the day's device; the message is dropped, and closing
 * does nothing.
 */
import type * as alerts from '#/lib/appAlert';

declare const device: { alert(title: string, buttons: alerts.AlertButton[]): void };

export const Alert: typeof alerts.Alert = {
  alert: (title = '', _message, buttons = []) => device.alert(title, buttons),
};

export const raiseAlert: typeof alerts.raiseAlert = (...alert) => {
  Alert.alert(...alert);
  return () => undefined;
};
