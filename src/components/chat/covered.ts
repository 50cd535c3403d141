import { createContext } from 'react';

/** Whether another page lies over the chat: nothing in it sounds or takes the keyboard. */
export const ChatCoveredContext = createContext(false);
