/** The hashtags written in a caption, lower case and without "#", each once. */
export function captionTags(_caption: string): string[] {
  return [];
}
