/** The people of the sample world. The first one invited all others, and looks after the place. */
export const PEOPLE = [
  {
    username: 'maya',
    name: 'Maya Rao',
    face: 'v15',
    born: 1991,
    bio: 'Cooks slowly, talks fast. Ask me about onions.',
  },
  {
    username: 'arjun',
    name: 'Arjun Mehta',
    face: 'v19',
    born: 1994,
    bio: 'Cricket, code and one finished 10k.',
  },
  {
    username: 'leena',
    name: 'Leena Das',
    face: 'v17',
    photo: 'record.jpg',
    born: 1989,
    bio: 'Side B of everything.',
  },
  { username: 'tomas', name: 'Tomás Ortega', face: 'v27', born: 1987, bio: 'Mostly on trains.' },
  {
    username: 'priya',
    name: 'Priya Nair',
    face: 'v29',
    photo: 'mango.jpg',
    born: 1990,
    bio: 'Doctor by day, explains things by night.',
  },
  {
    username: 'sam',
    name: 'Sam Whitlock',
    face: 'v09',
    born: 1996,
    bio: 'Comedian. The penguin was right to leave.',
  },
  { username: 'noor', name: 'Noor Haddad', face: 'v25', born: 1993, bio: 'Forty blues.', isPrivate: true },
  { username: 'kabir', name: 'Kabir Singh', face: 'v13', born: 1985, bio: 'कविता और चाय' },
] as const;

export type Name = (typeof PEOPLE)[number]['username'];

/** Who follows whom; the first one has somebody left to discover. */
export const FOLLOWS: Record<Name, Name[]> = {
  maya: ['arjun', 'leena', 'tomas', 'priya', 'noor'],
  arjun: ['maya', 'sam', 'priya', 'tomas'],
  leena: ['maya', 'noor', 'kabir', 'tomas'],
  tomas: ['maya', 'arjun', 'leena', 'sam'],
  priya: ['maya', 'arjun', 'kabir'],
  sam: ['maya', 'arjun', 'tomas', 'leena'],
  noor: ['maya', 'leena'],
  kabir: ['maya', 'leena', 'priya'],
};

/** Under a voice post; an indented one answers the one before it. */
export const COMMENTS: Record<string, [by: Name, text: string, isReply?: true][]> = {
  welcome: [
    ['arjun', 'Hello! Arjun here, still out of breath.'],
    ['sam', 'Is this thing on?'],
    ['maya', 'It is. We heard the penguin story twice.', true],
  ],
  chai: [
    ['priya', 'Crushed, not sliced. My grandmother would hug you.'],
    ['tomas', 'Trying this in a hostel kitchen tonight.'],
    ['maya', 'Send pictures!', true],
  ],
  lastover: [
    ['maya', 'Your father in the slippers is the best part.'],
    ['sam', 'I was the roar from the street.'],
  ],
  onions: [['leena', 'Forty minutes and a good record. Exactly one side.']],
  monsoon: [['leena', 'खिड़की वाली पंक्ति बहुत सुंदर है।']],
  audition: [
    ['priya', 'But did the sink work?'],
    ['sam', 'Better than my career.', true],
  ],
};

/** Under a photo or video, by its file. */
export const MOMENT_COMMENTS: [file: string, by: Name, text: string][] = [
  ['sea.mp4', 'maya', 'I can hear the engine from here'],
  ['sea.mp4', 'leena', 'Slow is the right way.'],
  ['sunset.jpg', 'arjun', 'Counted. Five it is.'],
  ['mango.jpg', 'priya', 'Three is a medical minimum.'],
  ['mango.jpg', 'sam', 'I would like to report a theft.'],
  ['record.jpg', 'maya', 'Bring it on Sunday!'],
  ['cricket.jpg', 'sam', 'Is that the pitch or your garden?'],
];

/** Under the first one's story. */
export const STORY_COMMENTS: [by: Name, text: string][] = [
  ['priya', 'Save me two.'],
  ['arjun', 'On my way'],
];

/** A scene and a font that somebody chose for a chat. */
interface Look {
  theme: string;
  font: string;
}

export const CHATS: { between: [Name, Name]; look?: Look; lines: [by: Name, text: string][] }[] = [
  {
    between: ['maya', 'arjun'],
    look: { theme: 'snack_sky', font: 'marshmallow' },
    lines: [
      ['arjun', 'Did you hear the last over post?'],
      ['maya', 'Twice. I was shouting in the kitchen.'],
      ['arjun', 'My father wants to meet the woman who shouts in kitchens'],
      ['maya', 'Sunday? I am making the slow onions.'],
      ['arjun', 'We will be there. All six of us 😄'],
    ],
  },
  {
    between: ['maya', 'leena'],
    look: { theme: 'milky_way', font: 'notebook' },
    lines: [
      ['leena', 'I found the record you were humming.'],
      ['maya', 'NO.'],
      ['leena', 'Side B. Bring the chai.'],
    ],
  },
  {
    between: ['maya', 'tomas'],
    lines: [
      ['maya', 'Which country is it today?'],
      ['tomas', 'The one with the ferry. I can see the harbour lights.'],
    ],
  },
  {
    between: ['sam', 'arjun'],
    lines: [
      ['sam', 'I need a punchline with a comma in it'],
      ['arjun', 'I have one framed above my desk'],
    ],
  },
];

export const GROUP: {
  name: string;
  by: Name;
  members: Name[];
  look: Look;
  lines: [by: Name, text: string][];
} = {
  name: 'Sunday table',
  look: { theme: 'sunset_stroll', font: 'doodle' },
  by: 'maya',
  members: ['arjun', 'leena', 'priya', 'sam'],
  lines: [
    ['maya', 'Who is bringing what?'],
    ['priya', 'Fruit. Mangoes, if the market is kind.'],
    ['leena', 'Music.'],
    ['sam', 'Jokes. I am told they are free.'],
    ['arjun', 'My family and an empty stomach'],
  ],
};

/** Without words it is a recording. */
export const NOTES: { by: Name; text?: string; voice?: string; bg: string; font: string }[] = [
  { by: 'arjun', text: 'Legs: gone. Heart: full.', bg: 'super_kid', font: 'marshmallow' },
  { by: 'leena', text: 'Turn the record over', bg: 'pocket_magic', font: 'retro' },
  { by: 'sam', text: 'Looking for a penguin', bg: 'puddle_jump', font: 'doodle' },
  { by: 'priya', text: 'Onions. Patience. Onions.', bg: 'ice_cream_oops', font: 'notebook' },
  { by: 'tomas', voice: 'ferry', bg: 'bus_ride', font: 'default' },
];

type Shot = { by: Name; file: string; caption: string };

export const STORIES: Shot[] = [
  { by: 'tomas', file: 'desert.jpg', caption: 'Somewhere before Jaisalmer' },
  { by: 'tomas', file: 'train.mp4', caption: '' },
  { by: 'leena', file: 'record.jpg', caption: 'Tonight' },
  { by: 'maya', file: 'mango.jpg', caption: 'The market was kind' },
];

/** Each holds somebody's first story. */
export const HIGHLIGHTS: [by: Name, name: string][] = [
  ['tomas', 'Desert'],
  ['maya', 'Market'],
];

export const MOMENTS: Shot[] = [
  { by: 'tomas', file: 'sunset.jpg', caption: 'Five ridges, one sun #travel #sunset' },
  { by: 'sam', file: 'city.mp4', caption: 'Everybody is awake #city #night' },
  { by: 'noor', file: 'blues.jpg', caption: 'Forty blues, and still not the right one #art' },
  { by: 'arjun', file: 'cricket.jpg', caption: 'Early enough to have it to ourselves #cricket' },
  { by: 'tomas', file: 'sea.mp4', caption: 'The slow way across #travel #sea' },
  { by: 'maya', file: 'mango.jpg', caption: 'Three, and none left by evening #food' },
  { by: 'leena', file: 'record.jpg', caption: 'The truth is on the other side #music' },
];

/** The first one's own: a name and its voice posts. */
export const PLAYLISTS: [name: string, ...posts: string[]][] = [
  ['Slow evenings', 'vinyl', 'ferry', 'silence', 'riff'],
  ['For the kitchen', 'onions', 'chai', 'mango'],
];
