import { useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { AimShield } from '#/components/aim';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { AdminMediaItem, AdminUserOverview, TakedownKind } from '#/contract/admin';
import { AdminMedia } from '../admin/AdminMedia';
import { ErrorLine } from './Forms';
import type { AdminActions } from './useAdminActions';

interface Item {
  kind: TakedownKind;
  id: string;
  text: string;
  media: AdminMediaItem;
}

/** With hundreds of pictures and voices at once the phone would stand still. */
const AT_ONCE = 30;

/** Everything that a person has posted, to look through and take down one by one. */
export function ContentBrowser({ actions }: { actions: AdminActions }) {
  const theme = useTheme();
  /** By heading: how many are shown. */
  const [counts, setCounts] = useState<Readonly<Record<string, number>>>({});
  const countOf = (heading: string) => counts[heading] ?? AT_ONCE;
  const load = useEffectEvent(() => void actions.loadOverview());
  useEffect(() => {
    const timer = setTimeout(() => load());
    return () => clearTimeout(timer);
  }, []);
  const { overview, error } = actions;
  if (!overview)
    return <ActivityIndicator accessibilityLabel="Loading" color={theme.text2} style={styles.wait} />;
  const sections = sectionsOf(overview);
  return (
    <>
      <ErrorLine>{error}</ErrorLine>
      <Text style={[styles.count, { color: theme.text2 }]}>
        {`${overview.reports_against || 0} report(s) against them · chats are private and can't be opened — only reported messages show up in Reports`}
      </Text>
      {sections.length === 0 && (
        <Text style={[styles.none, { color: theme.text2 }]}>Nothing posted yet.</Text>
      )}
      {sections.map(([heading, items]) => (
        <View key={heading}>
          <Text accessibilityRole="header" style={[styles.heading, { color: theme.text3 }]}>
            {heading}
          </Text>
          {items.slice(0, countOf(heading)).map((item) => (
            <View key={item.id} style={[styles.card, { backgroundColor: theme.group }]}>
              {!!item.text && (
                <Text numberOfLines={4} style={[styles.text, { color: theme.text }]}>
                  {item.text}
                </Text>
              )}
              <AdminMedia item={item.media} height={180} />
              <Touchable
                givesWay
                reach={6}
                onPress={() => void actions.removeItem(item.kind, item.id)}
                style={[styles.remove, { borderColor: theme.notify }]}
              >
                <Text style={[styles.removeText, { color: theme.notify }]}>Remove from app</Text>
              </Touchable>
            </View>
          ))}
          {items.length > countOf(heading) && (
            <Touchable
              label={`Show more: ${heading}`}
              givesWay
              onPress={() => setCounts({ ...counts, [heading]: countOf(heading) + AT_ONCE })}
              style={[styles.more, { backgroundColor: theme.fill }]}
            >
              <Text style={[styles.moreText, { color: theme.text }]}>Show more</Text>
            </Touchable>
          )}
        </View>
      ))}
      {/* After each removal the list comes anew, with others in its places. */}
      <AimShield />
    </>
  );
}

function sectionsOf({ note, stories, posts, moments, comments }: AdminUserOverview) {
  const sound = (media: AdminMediaItem): AdminMediaItem =>
    media.media_id ? { ...media, media_kind: 'audio' } : media;
  const sections: [string, Item[]][] = [
    ['Note', note ? [{ kind: 'note', id: note.id, text: note.text, media: sound(note) }] : []],
    ['Stories', stories.map((media) => ({ kind: 'story', id: media.id, text: media.caption, media }))],
    [
      'Voice posts',
      posts.map((media) => ({ kind: 'voice', id: media.id, text: media.caption, media: sound(media) })),
    ],
    ['Moments', moments.map((media) => ({ kind: 'moment', id: media.id, text: media.caption, media }))],
    [
      'Comments',
      comments.map((media) => ({ kind: media.kind, id: media.id, text: media.text, media: sound(media) })),
    ],
  ];
  return sections.filter(([, items]) => items.length > 0);
}

const styles = StyleSheet.create({
  wait: { marginVertical: 40 },
  count: { fontSize: 12.5, lineHeight: 18 },
  none: { fontSize: 14.5, textAlign: 'center', marginVertical: 34 },
  heading: {
    fontSize: 11.5,
    fontWeight: '700',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    marginTop: 18,
    marginBottom: 8,
  },
  card: { borderRadius: 16, padding: 12, marginBottom: 10 },
  text: { fontSize: 14.5, lineHeight: 20, marginBottom: 8 },
  remove: {
    alignSelf: 'flex-start',
    borderWidth: 1,
    borderRadius: 10,
    paddingHorizontal: 12,
    paddingVertical: 7,
    marginTop: 10,
  },
  removeText: { fontSize: 13, fontWeight: '600' },
  more: { alignSelf: 'center', borderRadius: 20, paddingHorizontal: 24, paddingVertical: 11, marginTop: 4 },
  moreText: { fontSize: 14, fontWeight: '700' },
});
