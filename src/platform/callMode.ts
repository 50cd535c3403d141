/** Whether the phone is in its call mode, which sounds of other kinds must leave alone. */
export const callMode = { on: false };
