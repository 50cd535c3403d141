import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import { StyleSheet, type View } from 'react-native';
import { Touchable } from '#/components/Touchable';
import type { UserNote } from '#/contract/notes';
import type { OnlineFriend } from '#/contract/services';
import { memo } from '#/lib/memo';
import { LikedMark, NoteHeart } from './NoteHeart';
import { NoteStripBubble } from './NoteStripBubble';
import { above, StripEntry } from './StripEntry';

interface Props {
  person: OnlineFriend;
  note: UserNote | null;
  liked: boolean;
  /** Each change plays the floating heart. */
  burst: number;
  faceStyle: ComponentProps<typeof StripEntry>['faceStyle'];
  /** Where the faces that are drawn can be found. */
  faces: Map<string, View | null>;
  onOpen: () => void;
  onNote: (bubble: View | null) => void;
}

/** Drawn again only when its person, note or marks change: new functions for presses do what the old ones did. */
export const FriendEntry = memo(
  function FriendEntry({ person, note, liked, burst, faceStyle, faces, onOpen, onNote }: Props) {
    const face = useRef<View>(null);
    const bubble = useRef<View>(null);
    const { user_id, username } = person;
    useLayoutEffect(() => {
      faces.set(user_id, face.current);
      return () => void faces.delete(user_id);
    }, [faces, user_id]);
    const name = person.name || username;
    return (
      <StripEntry
        name={name}
        label={name}
        action={`Chat with ${name}`}
        online={person.online}
        avatarKind={person.avatar_kind}
        avatarRef={person.avatar_ref}
        ring={person.ring}
        faceRef={face}
        faceStyle={faceStyle}
        onPress={onOpen}
      >
        {note && (
          <Touchable
            ref={bubble}
            label={`${name}'s note${note.kind === 'text' ? `: ${note.text}` : ''}`}
            pressedOpacity={1}
            onPress={() => onNote(bubble.current)}
            style={({ pressed }) => [above.bubble, pressed && styles.pressed]}
          >
            <NoteStripBubble note={note} />
            <NoteHeart trigger={burst} size={30} style={styles.heart} />
            {liked && <LikedMark size={16} glow={5} style={styles.liked} />}
          </Touchable>
        )}
      </StripEntry>
    );
  },
  (before, after) =>
    before.faceStyle === after.faceStyle &&
    before.liked === after.liked &&
    before.burst === after.burst &&
    JSON.stringify([before.person, before.note]) === JSON.stringify([after.person, after.note]),
);

const styles = StyleSheet.create({
  /** The face beneath would shine through a paler one. */
  pressed: { transform: [{ scale: 0.94 }] },
  /** The strip cuts off what rises above it. */
  heart: { position: 'absolute', top: 10, right: 2 },
  liked: { top: -8, right: -6 },
});
