/** Stands for a list that couldn't be loaded. It is empty, but nobody may say that there is nothing. */
export const UNREACHED: never[] = [];
/** In its place, where the list loads by itself once the server is back. */
export const COMES_LATER = "This couldn't be loaded.\nIt comes as soon as there is a connection.";
