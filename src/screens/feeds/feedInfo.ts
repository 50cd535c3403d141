/** Whose feeds they are: each kind has its own explanation, shown until it was read once. */
export type FeedKind = 'voice' | 'moments';

interface FeedInfo {
  line: string;
  points: { title: string; text: string }[];
}

const SAME_FOR_YOU = 'Your For You stays the same';

const INFO = new Map<string, FeedInfo>([
  [
    'voice',
    {
      line: 'A feed that stays on your topics and learns from what you listen to.',
      points: [
        {
          title: 'Only your topics',
          text: 'Pick up to 5 topics. This feed shows voices about those topics and nothing else, so it never drifts off.',
        },
        {
          title: 'It learns you',
          text: 'Voices you listen through, like or save show up more. Ones you skip show up less. This feed learns on its own.',
        },
        {
          title: SAME_FOR_YOU,
          text: 'A custom feed never changes your normal For You feed. You can make up to 10, and rename, edit or delete them any time.',
        },
      ],
    },
  ],
  [
    'moments',
    {
      line: 'A feed that stays on your topics and learns from what you watch.',
      points: [
        {
          title: 'Only your topics',
          text: 'Pick up to 5 topics. This feed shows photos and videos about those topics and nothing else, so it never drifts off.',
        },
        {
          title: 'It learns you',
          text: 'Moments you watch till the end, like or save show up more. Ones you swipe past show up less. This feed learns on its own.',
        },
        {
          title: SAME_FOR_YOU,
          text: 'A custom feed never changes your normal Moments feed. You can make up to 10, and rename, edit or delete them any time.',
        },
      ],
    },
  ],
]);

export function feedInfo(kind: string): FeedInfo {
  return INFO.get(kind) ?? INFO.get('voice')!;
}
