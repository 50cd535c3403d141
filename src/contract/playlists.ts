export interface PlaylistCalls {}
