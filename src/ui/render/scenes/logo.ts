// The brand's logo. It is decoded before any scene is built, so that a scene can be measured with it in place.
import { sum } from '../../../shared/basics/numbers.ts';
import { makeEl, setStyles } from '../drawing/elements.ts';
import type { TemplateId } from '../../../shared/video/scenes/templates.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import type { SceneGeometry } from './geometry.ts';
import { findGround, plateFor } from './media/picture-ground.ts';

const decoded = new Map<string, HTMLImageElement>();

/** How far the plate of a logo with a ground of its own reaches beyond it, of its height. */
const PLATE = 0.12;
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

/** As high as that, unless it would be wider than `width`. The longer side of one is at least as long as `least`. */
export function makeLogo(
  parent: Element,
  url: string,
  {
    height: most,
    width: widest = Infinity,
    least = 0,
    isOverPictures = false,
  }: { height: number; width?: number; least?: number; isOverPictures?: boolean },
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
  // Light letters stand on a dark ground. A picture may be light or dark.
  const around = getComputedStyle(parent);
  const letters = around.color.match(/[\d.]+/g) ?? [];
  const isOnDark = sum(letters.slice(0, 3).map(Number)) > LIGHT_LETTERS;
  const plate = plateFor(url, isOnDark) ?? (isOverPictures ? plateFor(url, !isOnDark) : undefined);
  // A ground of its own ends close to its letters, and would look cut off on another.
  if (plate && plate !== around.getPropertyValue('--ground'))
    setStyles(image, { background: plate, padding: PLATE * height, borderRadius: PLATE * height });
  return image;
}

type Logo = StageTheme['logo'];

/** A card that is about a logo has the ground that suits it, unless somebody chose another. */
export function logoGround(t: TemplateId, { logo, mode, hasAskedGround }: StageTheme): string | undefined {
  const isAbout = t === 'cta_outro' && isAtEnd(logo) && !hasAskedGround;
  return logo && isAbout ? plateFor(logo.url, mode === 'dark') : undefined;
}

export const isAtEnd = (logo: Logo) => logo?.at === 'end' || logo?.at === 'both';
const staysInCorner = (logo: Logo) => logo?.at === 'corner' || logo?.at === 'both';
const isBelow = (logo: Logo) => logo?.corner?.startsWith('bottom') === true;

/** How far from its edge a logo in a corner stands, and how large it is. Players draw over the ends of a tall video. */
function cornerOf({ W, H, y, h, o, short }: SceneGeometry, logo: Logo) {
  const margin = isBelow(logo) ? H - y - h : y;
  const edge = o === 'portrait' && !short ? margin : 0.5 * margin;
  return { margin, edge, size: { width: 0.34 * W, height: 0.12 * Math.min(W, H) } };
}

export function cornerLogo(
  stage: Element,
  logo: Logo,
  { g, isOverPictures }: { g: SceneGeometry; isOverPictures: boolean },
): void {
  if (!logo || !staysInCorner(logo)) return;
  const { edge, size } = cornerOf(g, logo);
  const side = logo.corner ? (logo.corner.endsWith('left') ? 'left' : 'right') : 'insetInlineEnd';
  setStyles(makeLogo(stage, logo.url, { ...size, isOverPictures }), {
    position: 'absolute',
    [isBelow(logo) ? 'bottom' : 'top']: edge,
    [side]: g.x,
  });
}

/** What a logo in a corner leaves to the scenes. */
export function besideLogo(g: SceneGeometry, { logo }: Pick<StageTheme, 'logo'>): SceneGeometry {
  if (!staysInCorner(logo)) return g;
  const { margin, edge, size } = cornerOf(g, logo);
  const taken = Math.max(0, edge + 1.25 * size.height - margin);
  return { ...g, y: isBelow(logo) ? g.y : g.y + taken, h: g.h - taken };
}
