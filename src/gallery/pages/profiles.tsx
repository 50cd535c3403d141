/*
 * Puts the search screen on a gallery page, in a box 260 high that bounds its height.
 */
import { View } from 'react-native';
import { SearchScreen } from '#/screens/profiles/SearchScreen';
import type { GalleryPage } from '../types';

export const page: GalleryPage = {
  title: 'Profiles',
  items: [
    {
      name: 'Search',
      draw: () => (
        <View style={{ height: 260 }}>
          <SearchScreen />
        </View>
      ),
    },
  ],
};
