import { type CSSProperties, type SyntheticEvent, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import type {
  LoadedPicture,
  PictureAddress,
  PictureSource,
  PictureViewProps,
  SvgPictureProps,
} from './picture';

/** What drawing a loaded picture needs; the element keeps it decoded. */
interface BrowserPicture extends LoadedPicture {
  uri: string;
  element?: HTMLImageElement;
}

const KNOWN_ADDRESSES = 500;

/** Under which address the browser has already loaded the picture of a cache key. */
const loadedUnder = new Map<string, string>();

function noteLoaded({ uri, cacheKey }: PictureAddress) {
  if (!cacheKey) return;
  loadedUnder.delete(cacheKey);
  loadedUnder.set(cacheKey, uri);
  if (loadedUnder.size > KNOWN_ADDRESSES) loadedUnder.delete(loadedUnder.keys().next().value!);
}

export function PictureView(props: PictureViewProps) {
  const address = addressOf(props.source);
  // A new element for a new picture drops the old one at once.
  return (
    <View
      accessibilityLabel={props.accessibilityLabel}
      accessibilityRole={props.accessibilityLabel ? 'image' : undefined}
      testID={props.testID}
      style={[styles.clip, props.style as ViewStyle]}
    >
      {address && (
        <BrowserImage
          key={props.recyclingKey ?? address.cacheKey ?? address.uri}
          address={address}
          {...props}
        />
      )}
    </View>
  );
}

function BrowserImage({
  address,
  contentFit = 'cover',
  onLoad,
  onError,
}: PictureViewProps & { address: PictureAddress }) {
  const { uri, cacheKey } = address;
  const [kept, setKept] = useState(() => (cacheKey && loadedUnder.get(cacheKey)) || null);
  const src = kept ?? uri;
  return (
    <img
      src={src}
      alt=""
      decoding="sync"
      draggable={false}
      style={{ ...fill, objectFit: contentFit }}
      onLoad={({ currentTarget }) => {
        currentTarget.style.visibility = 'visible';
        noteLoaded({ uri: src, cacheKey });
        onLoad?.({ width: currentTarget.naturalWidth, height: currentTarget.naturalHeight });
      }}
      onError={(event) => {
        hideBroken(event);
        if (cacheKey) loadedUnder.delete(cacheKey);
        if (src === uri) onError?.('The picture could not be loaded');
        else setKept(null);
      }}
    />
  );
}

export async function preloadPicture(address: PictureAddress): Promise<LoadedPicture> {
  const element = await load(address.uri);
  noteLoaded(address);
  const picture: BrowserPicture = {
    uri: address.uri,
    width: element.naturalWidth,
    height: element.naturalHeight,
    element,
  };
  return picture;
}

export async function prefetchPicture(address: PictureAddress): Promise<void> {
  await load(address.uri);
  noteLoaded(address);
}

export async function pictureSize(uri: string): Promise<{ width: number; height: number }> {
  const { naturalWidth, naturalHeight } = await load(uri);
  return { width: naturalWidth, height: naturalHeight };
}

async function load(uri: string): Promise<HTMLImageElement> {
  const element = new Image();
  element.src = uri;
  await element.decode();
  return element;
}

/** The bundler gives the app's own pictures as addresses here, where a phone has numbers. */
function addressOf(source: PictureSource | null): PictureAddress | null {
  const given = source as PictureAddress | BrowserPicture | string | null;
  if (typeof given === 'string') return { uri: given };
  return given?.uri ? given : null;
}

const svgAddresses = new Map<string, string>();

/** Loaded and held, so that they are there in the first frame that draws them. */
const warm = new Map<string, HTMLImageElement>();

export function warmSvg(xml: string): boolean {
  if (warm.has(xml)) return true;
  if (new DOMParser().parseFromString(xml, 'image/svg+xml').querySelector('parsererror')) return false;
  const picture = new Image();
  picture.src = svgAddress(xml);
  warm.set(xml, picture);
  return true;
}

/** An image of its own: pictures within the page would share their ids and take each other's gradients. */
export function SvgPicture({ xml, width, height, style }: SvgPictureProps) {
  return (
    <View style={[{ width: width ?? '100%', height: height ?? '100%' }, style]} pointerEvents="none">
      <img src={svgAddress(xml)} alt="" draggable={false} style={fill} onError={hideBroken} />
    </View>
  );
}

function svgAddress(xml: string): string {
  let address = svgAddresses.get(xml);
  if (!address) {
    address = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(xml)}`;
    svgAddresses.set(xml, address);
  }
  return address;
}

/** The browser would draw a torn page in its place. */
function hideBroken({ currentTarget }: SyntheticEvent<HTMLImageElement>) {
  currentTarget.style.visibility = 'hidden';
}

/** Touches belong to the view around the picture; the browser would drag the picture away. */
const fill: CSSProperties = {
  position: 'absolute',
  inset: 0,
  width: '100%',
  height: '100%',
  pointerEvents: 'none',
};

const styles = StyleSheet.create({ clip: { overflow: 'hidden' } });
