import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';

interface Props {
  open: boolean;
  onClose: () => void;
  title: string;
  silenced: boolean;
  onInfo: () => void;
  /** Absent for those who can't change the look. */
  onLook?: () => void;
  onSilence: (on: boolean) => void;
  onLeave: () => void;
}

export function GroupMenu({ open, onClose, title, silenced, onInfo, onLook, onSilence, onLeave }: Props) {
  const act = (run: () => void) => () => {
    onClose();
    run();
  };
  return (
    <Sheet open={open} onClose={onClose} title={title}>
      <SheetGroup>
        <SheetRow icon="info" title="Group info" onPress={act(onInfo)} />
        {onLook && <SheetRow icon="brush" title="Chat theme & font" onPress={act(onLook)} />}
        <SheetRow
          icon={silenced ? 'bell' : 'bell-off'}
          title={silenced ? 'Unmute notifications' : 'Mute notifications'}
          onPress={act(() => onSilence(!silenced))}
        />
      </SheetGroup>
      <SheetGroup>
        <SheetRow icon="logout" title="Leave group" danger onPress={act(onLeave)} />
      </SheetGroup>
    </Sheet>
  );
}
