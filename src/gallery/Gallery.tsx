/*
 * Shows the titles of the pages or the items of one page, depending on a name held in state. The
 * name starts as what galleryPage gives, and pressing a title replaces it.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { galleryPage } from '#/platform/page';
import { pages } from './pages';

/** Every widget in every state, to be looked at: /?gallery lists the pages, /?gallery=icons shows one. */
export function Gallery() {
  // Only the value from the first render counts; later ones are ignored.
  const [name, setName] = useState(galleryPage());
  // A name that fits no page leaves this undefined, which brings up the list.
  const page = pages.find((each) => each.title === name);
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      {!page &&
        pages.map(({ title }) => (
          <Text key={title} accessibilityRole="link" onPress={() => setName(title)} style={styles.title}>
            {title}
          </Text>
        ))}
      {page?.items.map(({ name: item, draw: Item }) => (
        <View key={item} testID={item} style={styles.item}>
          <Text style={styles.name}>{item}</Text>
          <Item />
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { padding: 16, gap: 20 },
  item: { gap: 8 },
  title: { fontSize: 18, color: '#4a90ff', padding: 8 },
  name: { fontSize: 12, color: '#888888' },
});
