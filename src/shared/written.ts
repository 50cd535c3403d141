// A literal: the build for phones fails where their engine wouldn't know one of these classes.
const SEEN = /[^\s\p{Cc}\p{Default_Ignorable_Code_Point}\u2800]/u;
/** Blanks, control characters and characters that nobody sees: for the brackets of an expression. */
export const UNSEEN = SEEN.source.slice('[^'.length, -']'.length);

/** Whether a text would show nothing. */
export const isUnseen = (text: string): boolean => !SEEN.test(text);

/** What somebody has typed, without the blanks around it; "" when it would show nothing. */
export const written = (typed: string): string => (isUnseen(typed) ? '' : typed.trim());
