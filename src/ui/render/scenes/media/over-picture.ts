// Texts on a picture that fills the page: at its lower end, or at its upper one where they hide clearly less of it. What the
// picture leaves of the page is the same picture, out of focus.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { makeBox, setStyles } from '../../drawing/elements.ts';
import { drawBlurred, groundPixels } from '../../footage/blurred-ground.ts';
import { detailUnder } from '../../footage/free-place.ts';
import { CELL, detailOf, greyLevels } from '../../reading/detail.ts';
import { bottomOf, rightOf } from '../geometry.ts';
import type { Size, TemplateContext } from '../template.ts';
import { heightOfTexts, seenAt, type WidePlace } from './media-place.ts';

/** Of the picture's longer side, in parts. */
const DETAIL_PARTS = 20;
/** Texts go up from where they hide more than that, if they hide less than this share of it there. */
const [BUSY, CALMER] = [0.1, 0.6];
/** Of 255, on average: on lighter parts of a picture letters are dark. */
const LIGHT = 150;
const LETTERS = { dark: '#15181b', light: '#ffffff' };
/** Of the stage's height: how far the shade goes on beyond the texts, until nothing of it is left. */
const FADE = 0.16;
/** How strong it is from there on, in steps of as much. */
const SHADE = [0, 0.1, 0.28, 0.42];
/** In hundredths of a picture, at each end where it passes into what is out of focus. */
const SOFT_EDGE = 4;

interface Look {
  /** A small copy. */
  picture: HTMLCanvasElement;
  levels: Float32Array;
  /** How much there is to see in each part of it. */
  detail: readonly (readonly number[])[];
}

const looks = new Map<string, Look>();

async function lookAt(url: string): Promise<Look> {
  const whole = await createImageBitmap(await (await fetch(url)).blob());
  const scale = (DETAIL_PARTS * CELL) / Math.max(whole.width, whole.height);
  const picture = document.createElement('canvas');
  picture.width = Math.max(1, Math.round(scale * whole.width));
  picture.height = Math.max(1, Math.round(scale * whole.height));
  const brush = picture.getContext('2d', { willReadFrequently: true });
  if (!brush) throw new Error('the page has no canvas to draw on');
  brush.imageSmoothingQuality = 'high';
  brush.drawImage(whole, 0, 0, picture.width, picture.height);
  whole.close();
  const levels = greyLevels(brush);
  return { picture, levels, detail: detailOf({ levels, width: picture.width, height: picture.height }) };
}

/** Looks at pictures with texts on them, before any scene is laid out. One that cannot be read has them at its lower end. */
export async function findDetails(urls: readonly string[]): Promise<void> {
  await Promise.all(
    urls.map(async (url) => {
      const look = looks.has(url) ? null : await lookAt(url).catch(() => null);
      if (look) looks.set(url, look);
    }),
  );
}

/** How light the rows of a picture are between two shares of its height, on average. */
function lightOf({ picture: { width, height }, levels }: Look, from: number, to: number): number {
  const row = (share: number) => Math.round(clamp(share, 0, 1) * (height - 1));
  const rows = levels.subarray(row(from) * width, (row(to) + 1) * width);
  return sum([...rows]) / rows.length;
}

/** Texts at one end of the page. A picture that is lower than the page stands at the other, and leaves them the middle of it. */
function atEnd(
  { g }: TemplateContext,
  isAbove: boolean,
  { height, place, size, look }: { height: number; place: WidePlace; size: Size | null; look?: Look },
) {
  const picture = { ...place.picture, y: isAbove ? g.H - place.picture.h : 0 };
  const y = isAbove
    ? Math.max(g.y, (g.y + picture.y - height) / 2)
    : Math.min(bottomOf(g) - height, (bottomOf(picture) + bottomOf(g) - height) / 2);
  const box = { x: g.x, y, w: g.w, h: height };
  if (!look || !size) return { picture, box, hides: 0, light: 0 };
  const whole = seenAt({ picture }, size, { x: 0, y: 0, w: 1, h: 1 });
  const inPicture = { ...box, x: box.x - whole.x, y: box.y - whole.y };
  const frame = { width: whole.w, height: whole.h };
  return {
    picture,
    box,
    hides: detailUnder(inPicture, { frame, detail: look.detail }),
    light: lightOf(look, box.y / g.H, bottomOf(box) / g.H),
  };
}

/** Has finished texts stand on the picture, and gives its place under them. */
export function layOver(
  context: TemplateContext,
  column: HTMLElement,
  place: WidePlace,
  { url, size }: { url: string | null; size: Size | null },
): WidePlace {
  const { g } = context;
  const look = url === null ? undefined : looks.get(url);
  const height = heightOfTexts(column);
  const above = atEnd(context, true, { height, place, size, look });
  const below = atEnd(context, false, { height, place, size, look });
  const isAbove = below.hides > BUSY && above.hides < CALMER * below.hides;
  const { box, picture, light } = isAbove ? above : below;
  const isLight = light > LIGHT;
  const colour = isLight ? '255 255 255' : '0 0 0';
  setStyles(column, {
    top: box.y,
    height: g.H - box.y,
    justifyContent: 'flex-start',
    '--ink': isLight ? LETTERS.dark : LETTERS.light,
    color: 'var(--ink)',
    textShadow: `0 0 ${24 * g.u}px rgb(${colour} / 55%)`,
  });
  const fade = FADE * g.H;
  const reach = fade + (isAbove ? bottomOf(box) : g.H - box.y);
  const steps = SHADE.map((strength, at) => `rgb(${colour} / ${strength}) ${(at * fade) / 2}px`);
  const shade = makeBox(context.root, 'el', {
    left: 0,
    top: isAbove ? 0 : g.H - reach,
    width: g.W,
    height: reach,
    background: `linear-gradient(to ${isAbove ? 'top' : 'bottom'}, ${steps.join(', ')})`,
  });
  column.before(shade);
  return { ...place, picture };
}

/** Under all of a scene, for a picture out of focus. */
export function groundUnder({ root, g }: Pick<TemplateContext, 'root' | 'g'>): HTMLCanvasElement {
  const ground = Object.assign(document.createElement('canvas'), groundPixels({ w: g.W, h: g.H }));
  ground.className = 'el';
  setStyles(ground, { left: 0, top: 0, width: g.W, height: g.H });
  root.prepend(ground);
  return ground;
}

/** Shows what a picture leaves of the page out of focus, and has the one pass into the other. */
export function fillAround({ root, g }: TemplateContext, { picture }: WidePlace, url: string | null): void {
  const look = url === null ? undefined : looks.get(url);
  const frame = root.querySelector<HTMLElement>(':scope > :has(> .media)');
  const isNarrow = picture.w < g.W;
  if (!look || !frame || (!isNarrow && picture.h >= g.H)) return;
  drawBlurred(groundUnder({ root, g }), look.picture, '');
  const [start, end] = isNarrow
    ? [picture.x > 0, rightOf(picture) < g.W]
    : [picture.y > 0, bottomOf(picture) < g.H];
  const stops = [
    `rgb(0 0 0 / ${start ? 0 : 1})`,
    `black ${SOFT_EDGE}%`,
    `black ${100 - SOFT_EDGE}%`,
    `rgb(0 0 0 / ${end ? 0 : 1})`,
  ];
  frame.style.maskImage = `linear-gradient(to ${isNarrow ? 'right' : 'bottom'}, ${stops.join(', ')})`;
}
