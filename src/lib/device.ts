/**
 * Modest phones get the lighter behaviour wherever an effect is costly: blur, endless decoration, tab screens
 * built in advance. A build for stronger devices is made with EXPO_PUBLIC_LOW_END=0.
 */
export const LOW_END: boolean = process.env.EXPO_PUBLIC_LOW_END !== '0';
