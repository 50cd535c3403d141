/** Blanks, control characters and characters that nobody sees: for the brackets of an expression. */
export const UNSEEN = String.raw`\s\p{Cc}\p{Default_Ignorable_Code_Point}\u2800`;
const SEEN = new RegExp(`[^${UNSEEN}]`, 'u');

/** Whether a text would show nothing. */
export const isUnseen = (text: string): boolean => !SEEN.test(text);

/** What somebody has typed, without the blanks around it; "" when it would show nothing. */
export const written = (typed: string): string => (isUnseen(typed) ? '' : typed.trim());
