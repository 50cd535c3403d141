import type { ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';
import { BRAND_LINE } from '#/lib/brand';

// The browser finds the corners by itself: a row needn't be measured and drawn a second time.
const ground = { backgroundImage: `linear-gradient(to bottom right, ${BRAND_LINE.join(', ')})` } as ViewStyle;

export function BrandGround({ style, children }: { style: StyleProp<ViewStyle>; children: ReactNode }) {
  return <View style={[style, ground]}>{children}</View>;
}
