export interface Genre {
  id: string;
  label: string;
  /** Lower-case words and hashtags that speak of it. */
  words: string[];
}

/** What custom feeds are put together from. */
export const GENRES: Genre[] = [
  genre(
    'music',
    'Music',
    'music song songs singing singer guitar piano album record records band concert melody playlist dj sangeet गाना संगीत',
  ),
  genre(
    'comedy',
    'Comedy',
    'comedy joke jokes funny humor humour standup laugh laughs comedian punchline prank',
  ),
  genre(
    'stories',
    'Storytelling',
    'story stories storytime storytelling tale tales memory memories kahani कहानी',
  ),
  genre(
    'poetry',
    'Poetry',
    'poetry poem poems poet verse haiku shayari ghazal spokenword kavita कविता शायरी',
  ),
  genre(
    'food',
    'Food',
    'food cooking cook recipe recipes kitchen chai tea coffee baking dinner lunch breakfast spice spices onions restaurant mango खाना',
  ),
  genre(
    'travel',
    'Travel',
    'travel trip journey train trains flight beach sea mountains mountain hostel desert wander wanderlust backpacking sunset',
  ),
  genre(
    'sports',
    'Sports',
    'sports sport cricket football soccer tennis basketball goal wicket innings olympics league',
  ),
  genre(
    'fitness',
    'Fitness',
    'fitness gym workout running run yoga marathon exercise training 5k 10k cycling',
  ),
  genre('health', 'Health', 'health doctor medicine sleep diet nutrition hospital wellbeing wellness'),
  genre(
    'mind',
    'Mindfulness',
    'mindfulness meditation mentalhealth anxiety calm breathe therapy gratitude selfcare',
  ),
  genre(
    'tech',
    'Technology',
    'tech technology code coding programming software app apps ai robot computer startup gadget gadgets',
  ),
  genre(
    'science',
    'Science',
    'science space physics biology chemistry planet stars universe astronomy research blackhole blackholes experiment',
  ),
  genre('books', 'Books', 'books book reading novel author library bookworm chapter'),
  genre(
    'movies',
    'Film & TV',
    'movies movie film films cinema series tv actor bollywood hollywood audition netflix',
  ),
  genre('gaming', 'Gaming', 'gaming game games gamer esports console minecraft chess'),
  genre(
    'art',
    'Art & Design',
    'art artist painting drawing design sketch illustration photography photo colour color museum',
  ),
  genre('fashion', 'Fashion & Beauty', 'fashion style outfit beauty makeup skincare hair dress saree'),
  genre('news', 'News & Society', 'news politics society election economy climate opinion debate'),
  genre(
    'business',
    'Money & Work',
    'business money career job jobs finance investing office interview boss salary entrepreneur',
  ),
  genre(
    'learning',
    'Learning',
    'learning learn study school college exam teacher language languages history tips howto education',
  ),
  genre(
    'family',
    'Family & Love',
    'family love relationship relationships dating wedding marriage mother father parents kids baby grandmother',
  ),
  genre(
    'nature',
    'Nature & Animals',
    'nature animals animal dog dogs cat cats pet pets garden plants forest birds monsoon rain penguin wildlife',
  ),
];

const GENRE_OF_WORD = new Map<string, string[]>();
for (const { id, words } of GENRES) {
  for (const word of words) GENRE_OF_WORD.set(word, [...(GENRE_OF_WORD.get(word) ?? []), id]);
}

/** The genres that a post's words and hashtags speak of, the one with the most words first. */
export function genresOf(texts: string[]): string[] {
  const counts = new Map<string, number>();
  const words = new Set(texts.flatMap((text) => text.toLowerCase().match(/[\p{L}\p{M}\p{N}]+/gu) ?? []));
  for (const word of words) {
    for (const id of GENRE_OF_WORD.get(word) ?? []) counts.set(id, (counts.get(id) ?? 0) + 1);
  }
  return [...counts].sort(([, one], [, other]) => other - one).map(([id]) => id);
}

function genre(id: string, label: string, words: string): Genre {
  return { id, label, words: words.split(' ') };
}
