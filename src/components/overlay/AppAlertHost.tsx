import { dismissAppAlert, useAppAlert, type AlertButton, type AppAlert } from '#/lib/appAlert';
import { Dialog, type DialogButton } from './Dialog';

/** Draws the current alert of `Alert.alert`. */
export function AppAlertHost() {
  const alert = useAppAlert();
  if (!alert) return null;
  return (
    <Dialog
      key={alert.id}
      title={alert.title}
      message={alert.message}
      maxWidth={320}
      // Also when the user is led elsewhere: the answer may decide about what would be lost.
      stays
      onClose={() => press(closingButton(alert))}
      buttons={inOrder(alert.buttons).map(toDialogButton)}
    />
  );
}

function toDialogButton(button: AlertButton): DialogButton {
  const look = button.style === 'cancel' ? 'neutral' : (button.style ?? 'primary');
  return { text: button.text, look, onPress: () => press(button) };
}

/** The alert goes first, so that the button's action can raise the next one. */
function press(button: AlertButton | undefined): void {
  dismissAppAlert();
  try {
    button?.onPress?.();
  } catch (error) {
    console.warn('the action of an alert failed', error);
  }
}

/** What the backdrop and the back button press. */
function closingButton({ buttons }: AppAlert): AlertButton | undefined {
  return buttons.find(({ style }) => style === 'cancel') ?? (buttons.length === 1 ? buttons[0] : undefined);
}

/** Side by side, "cancel" stands first; below each other, the caller's order holds. */
function inOrder(buttons: AlertButton[]): AlertButton[] {
  if (buttons.length > 2) return buttons;
  const cancels = (button: AlertButton) => button.style === 'cancel';
  return [...buttons.filter(cancels), ...buttons.filter((button) => !cancels(button))];
}
