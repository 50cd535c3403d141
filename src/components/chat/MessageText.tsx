import { StyleSheet, Text } from 'react-native';
import { linkBlue } from '#/lib/chat/links';
import { useChatColors } from './colors';
import { LinkedText } from './LinkedText';

interface Props {
  text: string;
  /** In the user's own bubble. */
  own: boolean;
  size: number;
  lineHeight: number;
}

/** The words of a text message, in the chat's font. */
export function MessageText({ text, own, size, lineHeight }: Props) {
  const { otherText, font } = useChatColors();
  const color = own ? '#fff' : otherText;
  return (
    <Text
      textBreakStrategy="simple"
      android_hyphenationFrequency="none"
      style={[{ color, fontSize: size, lineHeight }, font ?? [styles.firm, { textShadowColor: color }]]}
    >
      <LinkedText text={text} color={own ? '#fff' : linkBlue(otherText)} />
    </Text>
  );
}

const styles = StyleSheet.create({
  // Thickens thin strokes a little.
  firm: { textShadowOffset: { width: 0, height: 0 }, textShadowRadius: 0.7 },
});
