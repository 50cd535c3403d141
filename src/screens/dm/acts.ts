import type { ViewerItem } from '#/components/chat/ChatMediaViewer';
import type { MessageShot } from '#/components/chat/ReactionBar';
import type { SharedVoicePost } from '#/contract/chat';
import type { MomentPost } from '#/contract/moments';
import type { ChatAlbum } from '#/lib/chat/albums';
import type { DirectChat } from '#/lib/chat/conversation/types';
import type { Person } from '#/lib/person';
import type { RowPlayer } from '#/lib/voice/rowPlayer';

/** What rows ask of their chat. The same record for all of its life. */
export interface RowActs {
  chat: DirectChat;
  player: RowPlayer;
  hold: (shot: MessageShot) => void;
  showLikes: (id: string) => void;
  jumpTo: (id: string) => void;
  view: (item: ViewerItem) => void;
  openAlbum: (album: ChatAlbum) => void;
  openPost: (post: SharedVoicePost) => void;
  openMoment: (post: MomentPost) => void;
  openUser: (person: Person) => void;
}
