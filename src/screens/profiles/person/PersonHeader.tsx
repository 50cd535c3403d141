import { type ReactNode, type Ref } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { StoryAvatar } from '#/components/person/StoryAvatar';
import { useStoryPop } from '#/components/person/useStoryPop';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Profile } from '#/contract/people';
import type { StoryGroup } from '#/contract/stories';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import { ProfilePicture } from '../ProfilePicture';
import { ProfileTop } from '../ProfileTop';

interface Props {
  profile: Profile;
  story: StoryGroup | null;
  /** Why "Message" has failed, if it has. */
  error: string;
  followRef: Ref<View>;
  /** With the picture's place when a story is behind it. */
  onPicture: (rect: StoryOriginRect | null) => void;
  onList: (kind: 'followers' | 'following') => void;
  onFollow: () => void;
  onMessage: () => void;
  /** Highlights and tabs. */
  children?: ReactNode;
}

/** Who it is, and what one can do about them. */
export function PersonHeader({
  profile,
  story,
  error,
  followRef,
  onPicture,
  onList,
  onFollow,
  onMessage,
  children,
}: Props) {
  const theme = useTheme();
  const { ref: pictureRef, style: popStyle, measure } = useStoryPop();
  const { name, username, is_following: follows, requested } = profile;
  const isFilled = !follows && !requested;
  return (
    <>
      <ProfileTop profile={profile} name={name} onList={onList}>
        <Touchable
          label={story ? `${name || username}’s story` : `${name || username}’s picture`}
          onPress={() => (story ? measure(onPicture) : onPicture(null))}
        >
          <ProfilePicture ringed={!story && profile.ring !== null}>
            <Animated.View ref={pictureRef} style={popStyle}>
              <StoryAvatar
                size={story ? 72 : 82}
                name={name}
                avatarKind={profile.avatar_kind}
                avatarRef={profile.avatar_ref}
                ring={profile.ring}
                hasStory={story !== null}
                seen={story?.seen}
              />
            </Animated.View>
          </ProfilePicture>
        </Touchable>
      </ProfileTop>
      {!profile.is_me && !profile.is_blocked && (
        <View style={styles.buttons}>
          <View ref={followRef} collapsable={false} style={styles.half}>
            <Touchable
              once
              onPress={onFollow}
              style={[styles.button, { backgroundColor: isFilled ? theme.primary : theme.fill }]}
            >
              <Text style={[styles.buttonText, { color: isFilled ? '#ffffff' : theme.text }]}>
                {follows ? 'Following' : requested ? 'Requested' : 'Follow'}
              </Text>
              {follows && <Icon name="chevron-down" size={16} color={theme.text} strokeWidth={2.2} />}
            </Touchable>
          </View>
          {profile.can_message && (
            <Touchable
              onPress={onMessage}
              style={[styles.button, styles.half, { backgroundColor: theme.fill }]}
            >
              <Text style={[styles.buttonText, { color: theme.text }]}>Message</Text>
            </Touchable>
          )}
        </View>
      )}
      {!!error && <Text style={[styles.notice, { color: theme.notify }]}>{error}</Text>}
      {profile.is_blocked && (
        <Text style={[styles.notice, { color: theme.text2 }]}>
          You blocked this account. They can&apos;t find you or see your posts.
        </Text>
      )}
      {children}
    </>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, marginTop: 14 },
  half: { flex: 1 },
  button: {
    height: 38,
    borderRadius: 11,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
  },
  buttonText: { fontSize: 14, fontWeight: '700' },
  notice: { fontSize: 13.5, lineHeight: 19, paddingHorizontal: 16, marginTop: 10 },
});
