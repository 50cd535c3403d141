// Every painter draws the still picture behind one chat scene, in the file of what it shows.
export * from './drawings';
export * from './land';
export * from './love';
export * from './rooms';
export * from './skies';
export * from './space';
export * from './towns';
export * from './water';
export * from './woods';
