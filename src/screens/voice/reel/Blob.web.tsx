import { useEffect, useState } from 'react';
import type { ViewStyle } from 'react-native';
import { loadSurely } from '#/lib/serverBack';
import blob from '../../../../assets/aurora-blob.png';

/** Blobs on a layer of their own aren't painted again with every word that lights up over them. */
export const blobLayer = { willChange: 'transform' } as ViewStyle;

const tinted = new Map<string, Promise<string>>();

/** A picture made once for each colour: a filter would be worked out anew in every frame of a swipe. */
export function Blob({ color, size }: { color: string; size: number }) {
  const [address, setAddress] = useState<string>();
  useEffect(() => loadSurely(() => tint(color), setAddress), [color]);
  return address && <img src={address} alt="" draggable={false} style={{ width: size, height: size }} />;
}

function tint(color: string): Promise<string> {
  const known = tinted.get(color);
  if (known) return known;
  const made = draw(color);
  tinted.set(color, made);
  made.catch(() => tinted.delete(color));
  return made;
}

async function draw(color: string): Promise<string> {
  const picture = new Image();
  // The bundler gives the app's own pictures as addresses here.
  picture.src = blob as unknown as string;
  await picture.decode();
  const canvas = document.createElement('canvas');
  canvas.width = picture.naturalWidth;
  canvas.height = picture.naturalHeight;
  const pen = canvas.getContext('2d');
  if (!pen) return picture.src;
  pen.drawImage(picture, 0, 0);
  pen.globalCompositeOperation = 'source-in';
  pen.fillStyle = color;
  pen.fillRect(0, 0, canvas.width, canvas.height);
  return canvas.toDataURL();
}
