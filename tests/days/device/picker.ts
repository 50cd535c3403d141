/*
 * Lets the device answer for library and camera alike: permission is given, each address becomes a
 * 30 by 40 JPEG, and no pick is ever lost.
 */
import type * as picker from '#/platform/picker';

/** Answers the addresses of what the user picks now. */
declare const device: { pick(): string[] };

export const mayStaySilent: typeof picker.mayStaySilent = false;
export const askCameraPermission: typeof picker.askCameraPermission = async () => true;
export const openLibrary: typeof picker.openLibrary = async () =>
  device.pick().map((uri) => ({ uri, width: 30, height: 40, type: 'image', mimeType: 'image/jpeg' }));
export const openCamera = openLibrary;
export const lostPick: typeof picker.lostPick = async () => null;
