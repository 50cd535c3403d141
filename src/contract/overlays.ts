import type { UserSummary } from './user';

// Positions are fractions of the box that shows the media; sizes are for a box 400 wide.

/** How a photo or video sits in its box. */
export interface MediaCrop {
  scale: number;
  /** Offset of the media's centre from the box's, as a fraction of the box's width. */
  x: number;
  y: number;
  /** Degrees, clockwise. */
  rotate: number;
}

/** Where a layer's centre lies. Absent values mean the middle of the box, scale 1, no turn. */
export interface LayerPlace {
  x?: number;
  y?: number;
  scale?: number;
  rotate?: number;
}

export interface TextLayer extends LayerPlace {
  type: 'text';
  text: string;
  color: string;
  font: string;
  align: 'left' | 'center' | 'right';
  /** Colour of the box behind the words. */
  bg: string | null;
  /** How wide and high the words were for their author, where the layers' box is 400 wide. Older apps don't say. */
  w?: number;
  h?: number;
}

export interface StickerLayer extends LayerPlace {
  type: 'sticker';
  emoji: string;
}

export interface GifLayer extends LayerPlace {
  type: 'gif';
  url: string;
  /** Height / width. */
  ar: number;
}

/** A recording: `uri` and `durationMs` while it is on the phone, `media_id` and `duration_s` once uploaded. */
export interface VoiceLayer extends LayerPlace {
  type: 'voice';
  media_id?: string;
  duration_s?: number;
  uri?: string;
  durationMs?: number;
}

export interface MentionLayer extends LayerPlace {
  type: 'mention';
  username: string;
}

export type ShareLayer = LayerPlace & { type: 'share' } & StoryShareCard;

/** All strokes of a drawing; it covers the whole box. */
export interface DrawLayer {
  type: 'draw';
  strokes: OverlayStroke[];
}

export interface OverlayStroke {
  pts: [x: number, y: number][];
  color: string;
  width: number;
  brush: 'pen' | 'marker' | 'crayon';
}

/** A story's framing, kept as the first entry of its layers. */
export interface CropEntry extends MediaCrop {
  type: 'crop';
  /** Width / height of the page that its author saw. Older stories lack this and `ar`. */
  aspect?: number;
  /** Height / width of the media as it lay on that page. */
  ar?: number;
}

/** One layer over a story or Moment; later ones lie on top, except that drawings lie beneath all others. */
export type StoryOverlay =
  TextLayer | StickerLayer | GifLayer | VoiceLayer | MentionLayer | ShareLayer | DrawLayer | CropEntry;

interface SharedPost extends Pick<UserSummary, 'username' | 'name' | 'avatar_kind' | 'avatar_ref'> {
  /** The author's, as the server adds it. */
  user_id?: string;
  post_id: string;
  /** At most 140 characters of it. */
  caption: string;
  media_id: string;
}

export interface VoiceShareCard extends SharedPost {
  kind: 'voice';
  audio_id: string;
  duration_s: number;
}

export interface MomentShareCard extends SharedPost {
  kind: 'moment';
  media_kind: 'image' | 'video';
  poster_id: string | null;
  /** Width / height. */
  aspect: number | null;
  edit: MomentEdit | null;
}

/** A post that somebody puts into their story. */
export type StoryShareCard = VoiceShareCard | MomentShareCard;

/** One kept piece of a video: seconds of the source, volume and speed factors. */
export type KeptPiece = [start: number, end: number, volume: number, speed: number];

/** The same as it is stored: factors of 1 are left off the end. */
export type StoredPiece = [start: number, end: number, volume?: number, speed?: number];

/** What the author did to a Moment's media. Untouched things are absent. */
export interface MomentEdit {
  /** Width / height of the chosen frame. */
  aspect?: number;
  crop?: MediaCrop | null;
  overlays?: StoryOverlay[];
  /** Only when the video was cut or silenced. */
  video?: { segments: StoredPiece[]; mute?: true };
}
