import { useLayoutEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Confirm } from '#/components/overlay/Confirm';
import { AppModal, PopupModal } from '#/components/overlay/AppModal';
import { useOverlay, useOverlayId } from '#/components/overlay/OverlayHost';
import { Empty } from '#/components/page/Empty';
import { useTheme } from '#/components/theme';
import { useOverlayOpen } from '#/lib/overlayCount';
import { showToast } from '#/lib/toastBus';
import { BothThemes } from '../BothThemes';
import { Opens, Press } from '../Opens';
import type { GalleryPage } from '../types';

function Modals() {
  return (
    <>
      <Opens label="Page">
        {(open, close) => (
          <AppModal visible={open} animationType="slide" onRequestClose={close} statusBarTranslucent>
            <Body text="A page over the app">
              <Opens label="Page above it">
                {(inner, closeInner) =>
                  inner && (
                    <AppModal visible animationType="slide" onRequestClose={closeInner}>
                      <Body text="The upper page">
                        <Press label="Done" onPress={closeInner} />
                      </Body>
                    </AppModal>
                  )
                }
              </Opens>
              <Question />
              <Press label="Toast" onPress={() => showToast('Above the page')} />
              <Press label="Close page" onPress={close} />
            </Body>
          </AppModal>
        )}
      </Opens>
      <Opens label="Popup">
        {(open, close) =>
          open && (
            <PopupModal animationType="fade" onRequestClose={close}>
              <View style={styles.popup}>
                <Press label="Close popup" onPress={close} />
              </View>
            </PopupModal>
          )
        }
      </Opens>
    </>
  );
}

function Body({ text, children }: { text: string; children: React.ReactNode }) {
  return (
    <View style={styles.body}>
      <Text style={{ color: useTheme().text }}>{text}</Text>
      {children}
    </View>
  );
}

function Question() {
  const [answer, setAnswer] = useState('not asked');
  return (
    <>
      <Opens label="Delete">
        {(open, close) => (
          <Confirm
            open={open}
            title="Delete this post?"
            message="It will be gone for everyone. This can’t be undone."
            confirmLabel="Delete"
            destructive
            onConfirm={() => {
              setAnswer('deleted');
              close();
            }}
            onCancel={close}
          />
        )}
      </Opens>
      <Text style={{ color: useTheme().text2 }}>Answer: {answer}</Text>
    </>
  );
}

/** Counts up in the layer above the app while its owner draws again and again. */
function Floating() {
  const portal = useOverlay();
  const id = useOverlayId();
  const [open, setOpen] = useState(false);
  useLayoutEffect(() => {
    if (open) portal?.show(id, <Bar onPress={() => setOpen(false)} />);
    else portal?.hide(id);
  });
  useLayoutEffect(() => () => portal?.hide(id), [portal, id]);
  return <Press label="Floating bar" onPress={() => setOpen(!open)} />;
}

function Bar({ onPress }: { onPress: () => void }) {
  return (
    <View style={styles.bar}>
      <Press label="Hide bar" onPress={onPress} />
    </View>
  );
}

function TabBarState() {
  const away = useOverlayOpen();
  return <Text style={{ color: useTheme().text2 }}>Tab bar: {away ? 'away' : 'there'}</Text>;
}

export const page: GalleryPage = {
  title: 'overlays',
  items: [
    { name: 'modals', draw: () => <BothThemes>{<Modals />}</BothThemes> },
    { name: 'question', draw: () => <BothThemes>{<Question />}</BothThemes> },
    { name: 'floating', draw: () => <BothThemes>{<Floating />}</BothThemes> },
    { name: 'tab bar', draw: () => <TabBarState /> },
    {
      name: 'empty',
      draw: () => <BothThemes>{<Empty>Nothing here yet.{'\n'}Come back later.</Empty>}</BothThemes>,
    },
    { name: 'loading', draw: () => <BothThemes>{<Empty loading />}</BothThemes> },
  ],
};

const styles = StyleSheet.create({
  body: { padding: 24, gap: 12 },
  popup: { position: 'absolute', left: 40, top: 120, width: 200 },
  bar: { position: 'absolute', left: 24, right: 24, top: 24 },
});
