/*
 * Raises toasts and alerts at the press of a button, so that their looks and answers can be tried
 * by hand. A toast is sent off through showToast and nothing comes back from it. An alert with
 * buttons does answer: the chosen button writes its text into state, and a line below the buttons
 * shows it. Both items are drawn inside BothThemes.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { useTheme } from '#/components/theme';
import { Alert, type AlertButton } from '#/lib/appAlert';
import { showToast } from '#/lib/toastBus';
import { BothThemes } from '../BothThemes';
import { Press } from '../Opens';
import type { GalleryPage } from '../types';

function Toasts() {
  return (
    <>
      <Press label="Toast" onPress={() => showToast('Removed from this playlist')} />
      <Press
        label="With title"
        onPress={() => showToast('Everyone can hear it now.', 4000, { title: 'Posted' })}
      />
      <Press
        label="Warning"
        onPress={() =>
          showToast('Choose one of at most ten minutes, or cut it first.', 4000, {
            title: 'Video is too long',
            kind: 'warn',
          })
        }
      />
      <Press label="Short warning" onPress={() => showToast('No connection', 2200, { kind: 'warn' })} />
    </>
  );
}

/**
 * The two notices pass no buttons, so dismissing them leaves `pressed` as it was. The long one
 * repeats its sentence forty times to try a text of great length.
 */
function Alerts() {
  const [pressed, setPressed] = useState('none');
  // Ties a button's text to what is recorded when it is pressed, so the two can't drift apart.
  const button = (text: string, style?: AlertButton['style']): AlertButton => ({
    text,
    style,
    onPress: () => setPressed(text),
  });
  // The hook inside this JSX runs on every render, as hooks must; don't move that text behind a
  // condition.
  return (
    <>
      <Press label="Notice" onPress={() => Alert.alert('Hold on', 'Something is still being sent.')} />
      <Press
        label="Long notice"
        onPress={() => Alert.alert('Terms', 'We say everything twice, and then once more. '.repeat(40))}
      />
      <Press
        label="Two buttons"
        onPress={() =>
          Alert.alert('Log in again', 'Your session has expired.', [
            button('Log in'),
            button('Cancel', 'cancel'),
          ])
        }
      />
      <Press
        label="Three buttons"
        onPress={() =>
          Alert.alert('Draft', 'Keep what you have recorded?', [
            button('Keep'),
            button('Discard', 'destructive'),
            button('Cancel', 'cancel'),
          ])
        }
      />
      <Text style={{ color: useTheme().text2 }}>Pressed: {pressed}</Text>
    </>
  );
}

export const page: GalleryPage = {
  title: 'alerts',
  items: [
    { name: 'toasts', draw: () => <BothThemes>{<Toasts />}</BothThemes> },
    { name: 'alerts', draw: () => <BothThemes>{<Alerts />}</BothThemes> },
  ],
};
