export type MediaKind = 'image' | 'video' | 'audio' | 'file';

/** The media type under which sealed chat media is uploaded. */
export type SealedMediaType = 'application/x-kivo-e2ee';

export interface MediaCalls {
  /** "<user id>.<opaque>", the same text for as long as it is valid. */
  '/media/key': { body: object; reply: { key: string } };
}

/** Headers of POST /media/upload, whose body is the file's bytes. */
export interface UploadHeaders {
  'X-Auth-Token': string;
  'X-Media-Type': string;
  'Content-Type': 'application/octet-stream';
  /** "x,y,w,h" or "x,y,w,h,rot": fractions of the picture and degrees, 5 decimals each. */
  'X-Crop'?: string;
}

export interface UploadReply {
  media_id: string;
  kind: MediaKind;
}

/** Headers of POST /media/upload/chunk, whose body is the piece's bytes. Numbers are decimal texts. */
export interface ChunkHeaders {
  'X-Auth-Token': string;
  'X-Media-Type': string;
  'Content-Type': 'application/octet-stream';
  'X-Total-Size': string;
  'X-Offset': string;
  /** From the second piece on. */
  'X-Upload-Id'?: string;
}

/** `received`: bytes held so far. */
export type ChunkReply =
  | { upload_id: string; received: number; done: false }
  | { upload_id: string; received: number; done: true; media_id: string; kind: MediaKind; url: string };
