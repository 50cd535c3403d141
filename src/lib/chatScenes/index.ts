export { chatScene } from './build';
export { SCENES, type SceneEntry } from './catalogue';
export { motionAt } from './motion';
export { spriteXml } from './spriteCache';
export { sceneStillXml } from './still';
export type { ChatScene, SceneLayer, ScenePiece, ScenePose } from './types';
export { warmScene } from './warm';
