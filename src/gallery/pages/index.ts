import { page as theme } from './theme';
import { page as icons } from './icons';
import { page as glass } from './glass';
import { page as overlays } from './overlays';
import { page as sheets } from './sheets';
import { page as alerts } from './alerts';
import { page as panels } from './panels';
import { page as faces } from './faces';
import { page as rings } from './rings';
import { page as avatars } from './avatars';
import { page as stories } from './stories';
import { page as highlights } from './highlights';
import { page as feed } from './feed';
import { page as motion } from './motion';
import { page as keyframes } from './keyframes';
import { page as waves } from './waves';
import { page as voicebars } from './voicebars';
import { page as video } from './video';
import { page as cropper } from './cropper';
import { page as intro } from './intro';
import { page as auth } from './auth';
import { page as shell } from './shell';
import { page as banners } from './banners';
import { page as voice } from './voice';
import { page as scenes } from './scenes';
import { page as reel } from './reel';
import { page as composer } from './composer';
import { page as playlists } from './playlists';
import { page as canvas } from './canvas';
import { page as notes } from './notes';
import { page as profiles } from './profiles';
import type { GalleryPage } from '../types';

export const pages: GalleryPage[] = [
  theme,
  icons,
  glass,
  overlays,
  sheets,
  alerts,
  panels,
  faces,
  rings,
  avatars,
  stories,
  highlights,
  feed,
  motion,
  keyframes,
  waves,
  voicebars,
  video,
  cropper,
  intro,
  auth,
  shell,
  banners,
  voice,
  scenes,
  reel,
  composer,
  playlists,
  canvas,
  notes,
  profiles,
];
