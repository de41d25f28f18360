// The brand's logo. It is decoded before any scene is built, so that a scene can be measured with it in place.
import { sum } from '../../../shared/basics/numbers.ts';
import { makeEl, setStyles } from '../drawing/elements.ts';
import type { TemplateId } from '../../../shared/video/scenes/templates.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import { bottomOf, isTall, type Rect, type SceneGeometry } from './geometry.ts';
import { type Behind, findGround, isLostOn, ownGround } from './media/picture-ground.ts';

const decoded = new Map<string, HTMLImageElement>();

/** How far the plate of a logo with a ground of its own reaches beyond it, of its height. */
const PLATE = 0.08;
/** On these every part of a logo is seen that is lost on a dark or a light ground. */
const SEEN_ON = { dark: '#ffffff', light: '#1d2023' };
/** How far what lifts a logo off its ground reaches, of its height. */
const GLOW = 0.02;
/** Red, green and blue together. */
const LIGHT_LETTERS = 382;

/** A damaged logo leaves its place empty. */
export async function decodeLogo(url: string): Promise<void> {
  if (decoded.has(url)) return;
  const image = new Image();
  image.src = url;
  await Promise.all([image.decode().catch(() => undefined), findGround(url)]);
  decoded.set(url, image);
}

/**
 * As high as that, unless it would be wider than `width`. The longer side of one is at least as long as `least`.
 * `isOnMany`: it stays while what it stands on changes, from light to dark even.
 */
export function makeLogo(
  parent: Element,
  url: string,
  {
    height: most,
    width: widest = Infinity,
    least = 0,
    isOnMany = false,
  }: { height: number; width?: number; least?: number; isOnMany?: boolean },
): HTMLImageElement {
  const { naturalWidth = 0, naturalHeight = 0 } = decoded.get(url) ?? {};
  const image = makeEl('img', 'logo', parent);
  image.alt = '';
  image.decoding = 'sync';
  image.src = url;
  const ratio = naturalHeight > 0 ? naturalWidth / naturalHeight : 0;
  const width = Math.min(widest, Math.max(most * ratio, least * Math.min(1, ratio)));
  const height = ratio > 0 ? width / ratio : most;
  setStyles(image, { height, width, maxWidth: '100%', objectFit: 'contain', flex: 'none' });
  // Light letters stand on a dark ground.
  const around = getComputedStyle(parent);
  const letters = around.color.match(/[\d.]+/g) ?? [];
  const behind = sum(letters.slice(0, 3).map(Number)) > LIGHT_LETTERS ? 'dark' : 'light';
  const grounds: Behind[] = isOnMany ? ['dark', 'light'] : [behind];
  const lostOn = grounds.find((ground) => isLostOn(url, ground));
  if (lostOn)
    setStyles(image, { filter: `drop-shadow(0 0 ${GLOW * height}px ${SEEN_ON[lostOn]}) `.repeat(4) });
  const own = ownGround(url);
  // A ground of its own ends close to its letters, and would look cut off on another.
  if (own && own !== around.getPropertyValue('--ground'))
    setStyles(image, {
      background: own,
      boxSizing: 'content-box',
      padding: PLATE * height,
      borderRadius: PLATE * height,
    });
  return image;
}

type Logo = StageTheme['logo'];

/** A card that is about a logo has the ground that suits it, unless somebody chose another. */
export function logoGround(t: TemplateId, { logo, mode, hasAskedGround }: StageTheme): string | undefined {
  const isAbout = t === 'cta_outro' && isAtEnd(logo) && !hasAskedGround;
  if (!logo || !isAbout) return undefined;
  return isLostOn(logo.url, mode) ? SEEN_ON[mode] : ownGround(logo.url);
}

export const isAtEnd = (logo: Logo) => logo?.at === 'end' || logo?.at === 'both';
const staysInCorner = (logo: Logo) => logo?.at === 'corner' || logo?.at === 'both';
/** Its corner is empty then. */
export const showsLogo = (t: TemplateId, logo: Logo) =>
  t === 'cta_outro' && logo !== undefined && logo.at !== 'corner';
const isBelow = (logo: Logo) => logo?.corner?.startsWith('bottom') === true;

/** Of the frame's shorter side: that of a square as large as a logo in a corner. A phone then shows its letters. */
const CORNER_SIDE = 0.18;

/** Where a logo stands in a corner. Players draw over the ends of a tall video. */
function placeInCorner(g: SceneGeometry, { logo, dir }: Pick<StageTheme, 'logo' | 'dir'>): Rect {
  const { W, H, x, y } = g;
  const margin = isBelow(logo) ? H - bottomOf(g) : y;
  const edge = isTall({ g }) ? margin : 0.6 * margin;
  const { naturalWidth = 0, naturalHeight = 0 } = decoded.get(logo?.url ?? '') ?? {};
  const ratio = naturalWidth / naturalHeight || 1;
  const width = Math.min(0.38 * W, CORNER_SIDE * Math.min(W, H) * Math.sqrt(ratio));
  const height = width / ratio;
  const isLeft = logo?.corner ? logo.corner.endsWith('left') : dir === 'rtl';
  return {
    x: isLeft ? x : W - x - width,
    y: isBelow(logo) ? H - edge - height : edge,
    w: width,
    h: height,
  };
}

export function cornerLogo(
  stage: Element,
  { logo, dir }: Pick<StageTheme, 'logo' | 'dir'>,
  { g, isOnMany }: { g: SceneGeometry; isOnMany: (place: Rect) => boolean },
): HTMLElement | null {
  if (!logo || !staysInCorner(logo)) return null;
  const place = placeInCorner(g, { logo, dir });
  const { x, y, w, h } = place;
  const image = makeLogo(stage, logo.url, { height: h, width: w, isOnMany: isOnMany(place) });
  // A plate reaches beyond it on all sides.
  const plate = Number.parseFloat(image.style.padding) || 0;
  setStyles(image, { position: 'absolute', left: x - plate, top: y - plate });
  return image;
}

/** What a logo in a corner leaves to a scene. */
export function besideLogo(
  g: SceneGeometry,
  t: TemplateId,
  theme: Pick<StageTheme, 'logo' | 'dir'>,
): SceneGeometry {
  const { logo } = theme;
  if (!staysInCorner(logo) || showsLogo(t, logo)) return g;
  const { x, y, w, h } = placeInCorner(g, theme);
  const around = 2 * PLATE * h;
  const corner = { x: x - around, y: y - around, w: w + 2 * around, h: h + 2 * around };
  const taken = Math.max(0, isBelow(logo) ? bottomOf(g) - corner.y : bottomOf(corner) - g.y);
  return { ...g, corner, y: isBelow(logo) ? g.y : g.y + taken, h: g.h - taken };
}
