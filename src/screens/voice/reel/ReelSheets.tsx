import { type RefObject, useState } from 'react';
import type { View } from 'react-native';
import { showToast } from '#/lib/toastBus';
import { PostSheets, type PostSheet } from '../card/PostSheets';
import type { usePostActions } from '../card/usePostActions';
import { ReelMenu } from './ReelMenu';
import type { ReelPostProps } from './ReelPost';

interface Props extends ReelPostProps {
  /** The one that is open. */
  sheet: PostSheet | null;
  /** Stays in view above comments and sharing. */
  page: RefObject<View | null>;
  actions: ReturnType<typeof usePostActions>;
  canTranslate: boolean;
  translated: boolean;
  speed: number;
  onSheet: (sheet: PostSheet | null) => void;
  onTranslate: (translated: boolean) => void;
  onSpeed: (speed: number) => void;
  onDelete: () => void;
}

/** Everything that opens from a page. A page that is only listened to builds none of it. */
export function ReelSheets(props: Props) {
  const [wasOpen, setWasOpen] = useState(false);
  if (props.sheet && !wasOpen) setWasOpen(true);
  return wasOpen ? <Sheets {...props} /> : null;
}

function Sheets(props: Props) {
  const { sheet, translated, onSheet } = props;
  const close = () => onSheet(null);
  function translate() {
    props.onTranslate(!translated);
    close();
    showToast(translated ? 'Showing the original caption' : 'Showing the English translation');
  }
  return (
    <>
      <ReelMenu
        {...props}
        open={sheet === 'menu'}
        onPlaylist={() => onSheet('playlist')}
        onTranslate={translate}
        onDelete={() => onSheet('delete')}
        onClose={close}
      />
      <PostSheets {...props} anchor={props.page} onClose={close} onKeep={close} />
    </>
  );
}
