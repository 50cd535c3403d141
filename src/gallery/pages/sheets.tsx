/*
 * Opens Sheet, BottomSheet and DraggableSheet with sample rows, a text field and a long list
 * inside. Opens hands each one an open flag and a close function, and the contents use that
 * function to dismiss their own sheet. Two further items give context: a text that prints what
 * useOverlayOpen reports, and a page of 300 posts to lie beneath whatever opens.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { BottomSheet } from '#/components/sheets/BottomSheet';
import { DraggableSheet } from '#/components/sheets/DraggableSheet';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { useOverlayOpen } from '#/lib/overlayCount';
import { showToast } from '#/lib/toastBus';
import { BothThemes } from '../BothThemes';
import { Opens, Press } from '../Opens';
import type { GalleryPage } from '../types';

function Rows({ close }: { close: () => void }) {
  const theme = useTheme();
  // Takes the name while rendering and returns the handler for the press, so choose('Saved') in
  // the JSX closes nothing yet. On a press the sheet is told to close first, then the toast names
  // the choice.
  const choose = (name: string) => () => {
    close();
    showToast(name);
  };
  // The bare null is what a row behind a failed condition leaves among the children; SheetGroup
  // receives it along with the real rows.
  return (
    <>
      <SheetGroup>
        <SheetRow icon="bookmark" title="Save" onPress={choose('Saved')} />
        <SheetRow icon="heart" filled title="Unlike" sub="You liked this" onPress={choose('Unliked')} />
        {null}
        <SheetRow
          icon="users"
          title="Audience"
          onPress={choose('Audience')}
          right={<Icon name="chevron-right" size={18} color={theme.text3} />}
        />
      </SheetGroup>
      <SheetGroup>
        <SheetRow icon="trash" title="Delete" danger onPress={choose('Deleted')} />
      </SheetGroup>
    </>
  );
}

function Menus() {
  // The first four stay mounted and have their open prop flipped. The last is mounted with open
  // already true and dropped whole when close runs, so that sheet never sees open turn false and
  // gets no render in which to play a closing animation of its own.
  return (
    <>
      <Opens label="Menu">
        {(open, close) => (
          <Sheet open={open} onClose={close} title="Post">
            <Rows close={close} />
          </Sheet>
        )}
      </Opens>
      <Opens label="Bottom sheet">
        {(open, close) => (
          <BottomSheet open={open} onClose={close} title="Post">
            <Rows close={close} />
          </BottomSheet>
        )}
      </Opens>
      <Opens label="Rename">
        {(open, close) => (
          <Sheet open={open} onClose={close} title="Rename playlist" bottom>
            <Field autoFocus />
            <Press label="Save name" onPress={close} />
          </Sheet>
        )}
      </Opens>
      <Opens label="Tall list">
        {(open, close) => (
          <Sheet open={open} onClose={close} title="People" tall>
            <LongList />
          </Sheet>
        )}
      </Opens>
      <Opens label="Menu that takes its owner along">
        {(open, close) =>
          open && (
            <Sheet open onClose={close}>
              <Rows close={close} />
            </Sheet>
          )
        }
      </Opens>
    </>
  );
}

/** As much as a long thread or feed, beneath whatever opens. */
function FullList() {
  const theme = useTheme();
  // All 300 groups are mounted at once, with no virtualised list, which is what gives the page its
  // weight.
  return Array.from({ length: 300 }, (_, index) => (
    <SheetGroup key={index}>
      <SheetRow icon="heart" title={`Post ${index + 1}`} sub="Said by someone you follow" />
      <Text style={[styles.line, { color: theme.text2 }]}>A few words, as people write them</Text>
    </SheetGroup>
  ));
}

function Draggable() {
  const [told, setTold] = useState('');
  // Appends instead of replacing, so the order of events and any repeat stay readable: closing
  // followed by closed gives ' closing closed'. The functional update keeps both words even if the
  // two events fall into one batch.
  const tell = (event: string) => setTold((before) => `${before} ${event}`);
  return (
    <>
      <Opens label="Comments">
        {(open, close) => (
          <DraggableSheet
            open={open}
            keyboardAware
            onClosing={() => tell('closing')}
            onClose={() => {
              // Written only when the sheet itself calls onClose. The button labelled "Close by
              // code" calls close directly, so it shows which events the sheet still reports when
              // its open prop is turned off from outside.
              tell('closed');
              close();
            }}
          >
            <LongList />
            <Field />
            <Press label="Close by code" onPress={close} />
          </DraggableSheet>
        )}
      </Opens>
      <Text testID="told">{told}</Text>
    </>
  );
}

function LongList() {
  const theme = useTheme();
  return (
    <ScrollView style={styles.list}>
      {Array.from({ length: 60 }, (_, index) => (
        <View key={index} style={[styles.line, { borderColor: theme.hairline }]}>
          <Text style={{ color: theme.text }}>Line {index + 1}</Text>
        </View>
      ))}
    </ScrollView>
  );
}

/**
 * Only the rename sheet asks for autoFocus. Among the comments it is undefined, so the field waits
 * for a tap there.
 */
function Field({ autoFocus }: { autoFocus?: boolean }) {
  const theme = useTheme();
  return (
    <TextInput
      autoFocus={autoFocus}
      accessibilityLabel="Name"
      placeholder="Name"
      placeholderTextColor={theme.text3}
      style={[styles.field, { color: theme.text, backgroundColor: theme.group }]}
    />
  );
}

function TabBarState() {
  const away = useOverlayOpen();
  // The hook sits inside the JSX but runs on every render, so the order of hooks holds.
  return <Text style={{ color: useTheme().text2 }}>Tab bar: {away ? 'away' : 'there'}</Text>;
}

export const page: GalleryPage = {
  title: 'sheets',
  items: [
    { name: 'tab bar', draw: () => <TabBarState /> },
    { name: 'menus', draw: () => <BothThemes>{<Menus />}</BothThemes> },
    { name: 'draggable', draw: () => <BothThemes>{<Draggable />}</BothThemes> },
    { name: 'full list', draw: () => <FullList /> },
  ],
};

/**
 * With flexShrink the list gives up height inside a sheet of limited height, so its 60 lines
 * scroll while the field and button below keep their room.
 */
const styles = StyleSheet.create({
  list: { flexShrink: 1, paddingHorizontal: 16 },
  line: { paddingVertical: 14, borderBottomWidth: StyleSheet.hairlineWidth },
  field: { padding: 12, borderRadius: 12, fontSize: 15, marginVertical: 8 },
});
