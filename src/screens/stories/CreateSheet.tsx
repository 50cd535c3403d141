import type { IconName } from '#/components/icons/Icon';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';

export type CreateKind = 'story' | 'voice' | 'moment';

interface Props {
  open: boolean;
  onClose: () => void;
  onPick?: (kind: CreateKind) => void;
}

const ROWS: { kind: CreateKind; icon: IconName; title: string; sub: string }[] = [
  { kind: 'story', icon: 'story-add', title: 'Story', sub: 'Shares for 24 hours' },
  { kind: 'voice', icon: 'mic', title: 'Voice post', sub: 'Record and post to your feed' },
  { kind: 'moment', icon: 'video', title: 'Moment', sub: 'A photo or video, shot or picked' },
];

/** What the user can make: the menu behind the plus button. */
export function CreateSheet({ open, onClose, onPick }: Props) {
  return (
    <Sheet open={open} onClose={onClose} title="Create">
      <SheetGroup>
        {ROWS.map(({ kind, ...row }) => (
          <SheetRow
            key={kind}
            {...row}
            onPress={() => {
              onClose();
              onPick?.(kind);
            }}
          />
        ))}
      </SheetGroup>
    </Sheet>
  );
}
