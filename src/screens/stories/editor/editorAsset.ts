import type { MomentEdit, StoryShareCard } from '#/contract/overlays';
import type { StoryItem } from '#/contract/stories';
import type { StoryEditorResult } from '#/lib/posting/storyPosting';

/** What the editor is opened with. */
export interface EditorAsset extends Pick<StoryEditorResult, 'uri' | 'mimeType' | 'type'> {
  /** "audio": voices or a shared post on a coloured ground. */
  kind: StoryItem['kind'];
  /** Pixels. */
  width?: number;
  height?: number;
  background?: string;
  voiceUri?: string;
  voiceDurationMs?: number;
  shareCard?: StoryShareCard;
  /** Media of the shared post. */
  refMediaId?: string;
  /** What was made on it before the app was ended. */
  made?: MomentLook;
}

/** The look of a Moment's card is made, not a story. */
export interface MomentCanvas {
  /** Of the media itself, width / height. */
  aspect: number;
  /** The look as it was left earlier. */
  initial: MomentEdit | null;
}

export type MomentLook = Required<Pick<MomentEdit, 'aspect' | 'crop' | 'overlays'>>;
