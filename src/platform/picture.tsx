import { Image as CachedImage, type ImageRef } from 'expo-image';
import { Image, type ImageStyle, type StyleProp, View, type ViewStyle } from 'react-native';
import { type JsxAST, SvgAst, parse } from 'react-native-svg';

/** A decoded picture, held in memory and drawn without loading. */
export interface LoadedPicture {
  readonly width: number;
  readonly height: number;
}

export interface PictureAddress {
  uri: string;
  /** What the picture is kept under; its address when absent. One picture may be reached under changing addresses. */
  cacheKey?: string;
}

/** An address, a loaded picture, or a picture among the app's own files (`require`). */
export type PictureSource = PictureAddress | LoadedPicture | number;

export interface PictureViewProps {
  source: PictureSource | null;
  /** "none" draws the picture at its own size in the middle. */
  contentFit?: 'cover' | 'contain' | 'fill' | 'none';
  /** A view that a list uses again drops its old picture at once when this changes. */
  recyclingKey?: string;
  style?: StyleProp<ImageStyle>;
  onLoad?: (size: { width: number; height: number }) => void;
  onError?: (message: string) => void;
  accessibilityLabel?: string;
  testID?: string;
}

/** A picture without a fade-in, kept in memory and on disk. */
export function PictureView({ source, contentFit = 'cover', onLoad, onError, ...rest }: PictureViewProps) {
  return (
    <CachedImage
      {...rest}
      source={source as ImageRef | PictureAddress | number | null}
      contentFit={contentFit}
      cachePolicy="memory-disk"
      transition={0}
      onLoad={onLoad && ((event) => onLoad({ width: event.source.width, height: event.source.height }))}
      onError={onError && ((event) => onError(event.error))}
    />
  );
}

/** Pixels; enough for the largest avatar on a sharp screen. Hundreds are kept, and whole photos would fill the memory. */
const PRELOADED_SIZE = 480;

/** Loads and decodes a small picture so that it can be drawn in a first frame. Fails when it can't be had. */
export async function preloadPicture(address: PictureAddress): Promise<LoadedPicture> {
  return CachedImage.loadAsync({ ...address }, { maxWidth: PRELOADED_SIZE, maxHeight: PRELOADED_SIZE });
}

/** Brings a picture into the cache. Fails when it can't be had. */
export async function prefetchPicture(address: PictureAddress): Promise<void> {
  // The image view's own prefetch knows no cache keys, and the view would load the picture again.
  // The cache keeps the file as it came, whatever size it is decoded to here.
  const picture = await CachedImage.loadAsync({ ...address }, { maxWidth: 64, maxHeight: 64 });
  picture.release();
}

/** In pixels, as the picture is seen. Fails when it can't be read. */
export function pictureSize(uri: string): Promise<{ width: number; height: number }> {
  return Image.getSize(uri);
}

export interface SvgPictureProps {
  /** A whole SVG document. */
  xml: string;
  /** Its box; all of the space there is when absent. */
  width?: number;
  height?: number;
  style?: StyleProp<ViewStyle>;
}

/** Every distinct text is parsed once; null stands for one that can't be. */
const parsed = new Map<string, JsxAST | null>();

/** Makes a picture ready to be drawn at once. False when its text can't be drawn. */
export function warmSvg(xml: string): boolean {
  return treeOf(xml) !== null;
}

/** Draws SVG text; nothing when the text is no picture. */
export function SvgPicture({ xml, width, height, style }: SvgPictureProps) {
  const tree = treeOf(xml);
  const box = { width: width ?? '100%', height: height ?? '100%' } as const;
  return (
    <View style={[box, style]} pointerEvents="none">
      {tree && <SvgAst ast={tree} override={box} />}
    </View>
  );
}

function treeOf(xml: string): JsxAST | null {
  let tree = parsed.get(xml);
  if (tree === undefined) {
    try {
      tree = parse(xml);
    } catch {
      tree = null;
    }
    parsed.set(xml, tree);
  }
  return tree;
}
