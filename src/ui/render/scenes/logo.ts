// The brand's logo. It is decoded before any scene is built, so that a scene can be measured with it in place.
import { makeEl, setStyles } from '../drawing/elements.ts';

const decoded = new Map<string, HTMLImageElement>();

/** A damaged logo leaves its place empty. */
export async function decodeLogo(url: string): Promise<void> {
  if (decoded.has(url)) return;
  const image = new Image();
  image.src = url;
  await image.decode().catch(() => undefined);
  decoded.set(url, image);
}

export function makeLogo(parent: Element, url: string, height: number): HTMLImageElement {
  const { naturalWidth = 0, naturalHeight = 0 } = decoded.get(url) ?? {};
  const image = makeEl('img', 'logo', parent);
  image.alt = '';
  image.decoding = 'sync';
  image.src = url;
  const width = naturalHeight > 0 ? (height * naturalWidth) / naturalHeight : 0;
  setStyles(image, { height, width, maxWidth: '100%', objectFit: 'contain', flex: 'none' });
  return image;
}
