export {
  currentMediaKey,
  loadCachedMediaKey,
  mediaUrl,
  onMediaKey,
  primeMediaKey,
  readyMediaKeyFor,
  refreshMediaKey,
  reloadMediaKey,
} from './media/key';
export type { UploadAsset } from './media/mime';
export { uploadMedia, uploadMediaExact, type ExactUpload, type UploadProgress } from './media/upload';
