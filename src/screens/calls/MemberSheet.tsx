import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useLast } from '#/components/useLast';
import type { GroupMedia } from '#/lib/calls/groupMedia';
import type { MemberTile } from '#/lib/calls/tiles';

interface Props {
  /** Closes when they leave. */
  member: MemberTile | undefined;
  media: GroupMedia;
  onClose: () => void;
}

/** What an admin of the group can do about somebody in the call. */
export function MemberSheet({ member, media, onClose }: Props) {
  // While it slides out the sheet shows whom it was about.
  const shown = useLast(member);
  const act = (change: (about: MemberTile) => void) => () => {
    onClose();
    if (member) change(member);
  };
  const isMuted = shown?.forcedMute;
  return (
    <Sheet open={member !== undefined} onClose={onClose} title={shown?.name || shown?.username}>
      <SheetGroup>
        <SheetRow
          icon={isMuted ? 'mic' : 'mic-off'}
          title={isMuted ? 'Let them speak again' : 'Mute for the whole call'}
          onPress={act(media.forceMute)}
        />
      </SheetGroup>
      <SheetGroup>
        <SheetRow
          icon="close"
          title="Remove from the call"
          onPress={act(({ user_id }) => media.kick(user_id))}
          danger
        />
      </SheetGroup>
    </Sheet>
  );
}
