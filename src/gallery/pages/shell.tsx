/*
 * Draws the tab bar, the top bars and the wordmark, plus two buttons that act on the top bar's
 * store. The tab bar is controlled by local state here, while the notification buttons keep
 * nothing themselves and go through topBarStore.
 */
import { useState } from 'react';
import type { Tab } from '#/lib/shellSlots';
import { TabBar } from '#/screens/shell/TabBar';
import { TopBar } from '#/screens/shell/TopBar';
import { bumpTopBarPop, setTopBar } from '#/screens/shell/topBarStore';
import { Wordmark } from '#/screens/shell/Wordmark';
import { inBothThemes } from '../inBothThemes';
import { Press } from '../Opens';
import type { GalleryPage } from '../types';

function Bar() {
  const [tab, setTab] = useState<Tab>('home');
  const [messagesOpen, setMessagesOpen] = useState(false);
  return (
    <TabBar
      tab={tab}
      onChange={(next) => {
        setTab(next);
        // Choosing a tab also leaves the messages; without this they would still be passed as open
        // after the move.
        setMessagesOpen(false);
      }}
      onOpenMessages={() => setMessagesOpen(true)}
      messagesOpen={messagesOpen}
      msgCount={128}
      me="Maya"
      avatarKind="builtin"
      avatarRef="v03"
    />
  );
}

function Tops() {
  // The same mode with a handle of 4 and of 30 characters shows how the bar treats a long one.
  return (
    <>
      <TopBar />
      <TopBar mode="profile" handle="maya" />
      <TopBar mode="profile" handle="wilhelmina.von.hohenstein.1984" />
      <Wordmark chevron />
    </>
  );
}

export const page: GalleryPage = {
  title: 'shell',
  items: [
    { name: 'Tab bar', draw: inBothThemes(Bar) },
    { name: 'Top bars', draw: inBothThemes(Tops) },
    {
      name: 'New notifications',
      // Draws no bar of its own, so the result shows wherever a mounted component reads the store.
      draw: () => (
        <>
          <Press label="Three are new" onPress={() => setTopBar({ notifCount: 3 })} />
          <Press label="Beat again" onPress={bumpTopBarPop} />
        </>
      ),
    },
  ],
};
