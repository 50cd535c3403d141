import { createElement, type ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { View } from 'react-native';
import * as picker from '#/platform/picker';
import * as picture from '#/platform/picture';
import * as player from '#/platform/player';
import * as recorder from '#/platform/recorder';
import * as rtc from '#/platform/rtc';
import * as video from '#/platform/video';

const root = createRoot(document.getElementById('root')!);

/** What the tests reach in the page: the app's own contacts with the browser's media, and a way to show their views. */
const media = {
  ...picker,
  ...picture,
  ...player,
  ...recorder,
  ...rtc,
  ...video,
  createElement,
  show: (...children: ReactNode[]) => flushSync(() => root.render(createElement(View, null, ...children))),
  wait: (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms)),
};

export type Media = typeof media;

declare global {
  interface Window {
    media: Media;
  }
}

window.media = media;
