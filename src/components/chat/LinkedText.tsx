import { Fragment } from 'react';
import { Text } from 'react-native';
import { linkAddress, splitLinks } from '#/lib/chat/links';
import { openLink } from '#/platform/links';
import { useMessageLongPress } from './MessageTouch';

interface Props {
  text: string;
  /** Of the links. */
  color: string;
}

/** The words of a message, its addresses to be tapped. Stands inside a `Text`. */
export function LinkedText({ text, color }: Props) {
  const onLongPress = useMessageLongPress();
  return splitLinks(text).map(({ t, url }, index) =>
    url ? (
      <Text
        key={index}
        accessibilityRole="link"
        suppressHighlighting
        onPress={() => void openLink(linkAddress(url)).catch(() => undefined)}
        onLongPress={onLongPress}
        style={{ color, textDecorationLine: 'underline' }}
      >
        {t}
      </Text>
    ) : (
      <Fragment key={index}>{t}</Fragment>
    ),
  );
}
