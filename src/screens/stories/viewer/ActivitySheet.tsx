import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Empty } from '#/components/page/Empty';
import { Avatar } from '#/components/person/Avatar';
import { Sheet } from '#/components/sheets/Sheet';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { StoryActivity, StoryActivityEntry } from '#/contract/stories';
import type { Person } from '#/lib/person';
import { createLoader, onServerBack } from '#/lib/serverBack';
import { onStoryActivityEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  storyId: string;
  /** Without it the rows only show who was there. */
  onOpenUser?: (person: Person) => void;
}

/** Who saw one of the user's stories, and who liked it. */
export function ActivitySheet({ open, onClose, token, storyId, onOpenUser }: Props) {
  const activity = useActivity(token, open && storyId ? storyId : null);
  return (
    <Sheet open={open} onClose={onClose} title="Activity" tall>
      {activity === null && <Empty loading />}
      {activity === 'missed' && <Empty>{"The activity couldn't be loaded."}</Empty>}
      {activity && activity !== 'missed' && <People activity={activity} onOpenUser={onOpenUser} />}
    </Sheet>
  );
}

function People({ activity, onOpenUser }: { activity: StoryActivity } & Pick<Props, 'onOpenUser'>) {
  const theme = useTheme();
  const { views, likes, viewers } = activity;
  return (
    <FlatList
      data={viewers}
      keyExtractor={({ user_id }) => user_id}
      renderItem={({ item }) => <Viewer viewer={item} onOpenUser={onOpenUser} />}
      ListHeaderComponent={
        <Text style={[styles.counts, { color: theme.text2 }]}>
          {`${counted(views, 'view')} · ${counted(likes, 'like')}`.toUpperCase()}
        </Text>
      }
      ListEmptyComponent={<Empty>No views yet.</Empty>}
      initialNumToRender={16}
      style={styles.list}
      contentContainerStyle={styles.content}
    />
  );
}

function Viewer({ viewer, onOpenUser }: { viewer: StoryActivityEntry } & Pick<Props, 'onOpenUser'>) {
  const theme = useTheme();
  const { username, name, avatar_kind, avatar_ref, liked } = viewer;
  return (
    <Touchable
      disabled={!onOpenUser}
      accessibilityRole={onOpenUser ? 'button' : 'text'}
      onPress={() => onOpenUser?.(viewer)}
      style={styles.row}
    >
      <Avatar size={38} name={name} avatarKind={avatar_kind} avatarRef={avatar_ref} />
      <View style={styles.names}>
        <Text numberOfLines={1} style={[styles.username, { color: theme.text }]}>
          {username}
        </Text>
        <Text numberOfLines={1} style={[styles.name, { color: theme.text2 }]}>
          {name}
        </Text>
      </View>
      {liked && (
        <View role="img" aria-label="Liked it">
          <Icon name="heart-solid" size={18} color={theme.notify} />
        </View>
      )}
    </Touchable>
  );
}

/** null while it loads. What is shown stays when it can't be loaded again. */
function useActivity(token: string, storyId: string | null): StoryActivity | 'missed' | null {
  const [loaded, setLoaded] = useState<{ storyId: string; activity: StoryActivity | 'missed' } | null>(null);
  useEffect(() => {
    if (!storyId) return undefined;
    const { load, stop } = createLoader(
      () => social.storyActivity(token, storyId),
      (activity) => setLoaded({ storyId, activity }),
      () => setLoaded((held) => (held?.storyId === storyId ? held : { storyId, activity: 'missed' })),
    );
    void load();
    const stops = [stop, onStoryActivityEvent(load), onServerBack(load)];
    return () => stops.forEach((end) => end());
  }, [token, storyId]);
  return loaded && (storyId === null || loaded.storyId === storyId) ? loaded.activity : null;
}

const counted = (count: number, what: string) => `${count} ${what}${count === 1 ? '' : 's'}`;

const styles = StyleSheet.create({
  list: { flexShrink: 1 },
  content: { paddingHorizontal: 4, paddingBottom: 14, minHeight: 260 },
  counts: { fontSize: 12, fontWeight: '600', letterSpacing: 0.4, paddingVertical: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8 },
  names: { flex: 1, minWidth: 0 },
  username: { fontSize: 14.5, fontWeight: '700' },
  name: { fontSize: 13, marginTop: 1 },
});
