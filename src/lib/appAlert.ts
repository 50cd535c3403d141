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
    current.set({
      id: Date.now() + Math.random(),
      title: title ?? '',
      message: message ?? '',
      buttons: buttons?.length ? buttons : [{ text: 'OK' }],
    });
  },
};

export function dismissAppAlert(): void {
  current.set(null);
}

export function useAppAlert(): AppAlert | null {
  return useStore(current);
}
