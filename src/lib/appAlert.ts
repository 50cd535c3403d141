import { createStore, useStore } from './store';

export interface AlertButton {
  text: string;
  /** The backdrop and the back button press the "cancel" button. */
  style?: 'cancel' | 'destructive';
  /** Called after the alert has gone. */
  onPress?: () => void;
}

export interface AppAlert {
  id: number;
  title: string;
  message: string;
  buttons: AlertButton[];
}

const current = createStore<AppAlert | null>(null);

/** The app's own alert box. A new alert takes the place of the one on show, whose buttons are then never pressed. */
export const Alert = {
  alert(title?: string, message?: string, buttons?: AlertButton[]): void {
    raiseAlert(title, message, buttons);
  },
};

/** The same for what may be over before it is answered: answers the function that takes the alert away again. */
export function raiseAlert(title = '', message = '', buttons?: AlertButton[]): () => void {
  const alert: AppAlert = {
    id: Date.now() + Math.random(),
    title,
    message,
    buttons: buttons?.length ? buttons : [{ text: 'OK' }],
  };
  current.set(alert);
  return () => current.set((shown) => (shown === alert ? null : shown));
}

export function dismissAppAlert(): void {
  current.set(null);
}

export function useAppAlert(): AppAlert | null {
  return useStore(current);
}
