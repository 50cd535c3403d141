export interface Genre {
  id: string;
  label: string;
  /** Lower-case words and hashtags that speak of it. */
  words: string[];
}

export const GENRES: Genre[] = [];

/** The genres that a post's words and hashtags speak of. */
export function genresOf(_texts: string[]): string[] {
  return [];
}
