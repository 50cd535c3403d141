import Constants from 'expo-constants';
import * as Notifications from 'expo-notifications';
import type { Permission } from './permission';

/** The data that a push carries, as the server wrote it. */
export type PushRecord = Record<string, unknown>;

export interface Tap {
  /** Names the notification, so that a tap that is told twice can be known. */
  id: string | null;
  data: PushRecord;
}

export interface Channel {
  id: string;
  name: string;
  /** Pause, buzz, pause, buzz …, in milliseconds. */
  vibration: number[];
  lightColor: string;
}

/** What the server is told that this device is. */
export const pushPlatform: 'android' | 'web' = 'android';

/** Creates a channel of the highest importance, or changes the one of that id. */
export async function setPushChannel({ id, name, vibration, lightColor }: Channel): Promise<void> {
  await Notifications.setNotificationChannelAsync(id, {
    name,
    importance: Notifications.AndroidImportance.MAX,
    vibrationPattern: vibration,
    lightColor,
  });
}

export async function pushPermission(): Promise<Permission> {
  return (await Notifications.getPermissionsAsync()).status;
}

export async function askForPush(): Promise<Permission> {
  return (await Notifications.requestPermissionsAsync()).status;
}

/**
 * The text by which a server reaches this device. It belongs to the push service that the build's project id names,
 * and without one to the phone's own. Fails when there is no such service.
 *
 * The server's address serves the browser, where that server is the push service.
 */
export async function devicePushToken(_server: string): Promise<string> {
  const projectId = (Constants.expoConfig?.extra?.eas as { projectId?: string } | undefined)?.projectId;
  if (projectId) return (await Notifications.getExpoPushTokenAsync({ projectId })).data;
  return String((await Notifications.getDevicePushTokenAsync()).data);
}

/**
 * Decides for each push that the running app hears of whether the system shows it, with sound. `inFront`: the user looks
 * at the app.
 */
export function setPushRule(isShown: (data: PushRecord, inFront: boolean) => boolean): void {
  Notifications.setNotificationHandler({
    handleNotification: async (notification) => {
      const shown = isShown(dataOf(notification), true);
      return {
        shouldShowBanner: shown,
        shouldShowList: shown,
        shouldPlaySound: shown,
        shouldSetBadge: false,
      };
    },
  });
}

/** Takes away what the system shows already. */
export async function hidePushes(isHidden: (data: PushRecord) => boolean): Promise<void> {
  const shown = (await Notifications.getPresentedNotificationsAsync()).filter((each) =>
    isHidden(dataOf(each)),
  );
  await Promise.all(shown.map(({ request }) => Notifications.dismissNotificationAsync(request.identifier)));
}

export function onPush(listener: (data: PushRecord) => void): () => void {
  const subscription = Notifications.addNotificationReceivedListener((received) =>
    listener(dataOf(received)),
  );
  return () => subscription.remove();
}

export function onPushTap(listener: (tap: Tap) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
    listener(tapOf(response)),
  );
  return () => subscription.remove();
}

/** The last tap, which may be the one that started the app. */
export async function lastPushTap(): Promise<Tap | null> {
  const response = Notifications.getLastNotificationResponse();
  return response && tapOf(response);
}

/** Runs a defined task (see `tasks`) for each push that arrives while the app is not in front. */
export async function runTaskOnPush(task: string): Promise<void> {
  await Notifications.registerTaskAsync(task);
}

function tapOf({ notification }: Notifications.NotificationResponse): Tap {
  const { date, request } = notification;
  // A notification that has taken the place of an older one has the same identifier.
  return { id: request.identifier ? `${request.identifier}@${date}` : null, data: dataOf(notification) };
}

function dataOf({ request }: Notifications.Notification): PushRecord {
  return request.content.data ?? {};
}
