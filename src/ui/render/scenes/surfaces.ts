// The boxes and surfaces that scenes are built on.
import { isHex } from '../../../shared/video/colour/oklch.ts';
import { sum } from '../../../shared/basics/numbers.ts';
import { makeBox, makeEl, makeSvgEl, setStyles, type Styles, toPx } from '../drawing/elements.ts';
import { accentOverrideVars } from '../theme/stage-vars.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import { byOrientation, isTall, type Rect, unitsFor } from './geometry.ts';
import type { TemplateContext } from './template.ts';

export interface Ghost {
  el: HTMLElement;
  /** Text goes in here, above the surface's light and shade. */
  content: HTMLElement;
}

export interface Glossy extends Ghost {
  shine: HTMLElement;
}

const SIX_DIGITS = /^#?[0-9a-f]{6}$/i;

export type Align = 'center' | 'start' | 'end';

const FLEX: Readonly<Record<Align, string>> = {
  center: 'center',
  start: 'flex-start',
  end: 'flex-end',
};

/** A column for a scene's content. Centred content of a tall stage stands a little above the middle, where it leaves the room. */
export function layoutBox(
  context: TemplateContext,
  {
    rect,
    align = 'center',
    justify = 'center',
    gap = 0,
  }: { rect?: Rect; align?: Align; justify?: Align; gap?: number } = {},
): HTMLDivElement {
  const { x, y, w, h } = rect ?? context.g;
  const lifted = !rect && justify === 'center' && isTall(context);
  return makeBox(context.root, 'el lbox', {
    left: x,
    top: y,
    width: w,
    height: h,
    alignItems: FLEX[align],
    justifyContent: FLEX[justify],
    gap,
    paddingBottom: lifted ? 0.1 * h : 0,
  });
}

/**
 * Shrinks whatever is higher than its layout box by as much as it needs, and tells whether nothing was. On a tall stage
 * it first takes the room that lifts its content above the middle.
 */
export function settleBoxes(root: Element): boolean {
  let hadRoom = true;
  for (const box of root.querySelectorAll<HTMLElement>('.lbox')) {
    const inFlow = Array.from(box.children).filter(
      (child): child is HTMLElement =>
        child instanceof HTMLElement && getComputedStyle(child).position !== 'absolute',
    );
    const { rowGap, paddingTop, paddingBottom } = getComputedStyle(box);
    const heights = inFlow.map((child) => {
      const { marginTop, marginBottom } = getComputedStyle(child);
      return child.offsetHeight + Number.parseFloat(marginTop) + Number.parseFloat(marginBottom);
    });
    const gaps = (Number.parseFloat(rowGap) || 0) * Math.max(0, inFlow.length - 1);
    const needed = sum(heights) + gaps + Number.parseFloat(paddingTop);
    const spare = box.clientHeight - needed;
    if (spare >= Number.parseFloat(paddingBottom) - 1) continue;
    box.style.paddingBottom = toPx(Math.max(0, spare));
    if (spare >= -1) continue;
    hadRoom = false;
    const share = box.clientHeight / needed;
    const { left, top, width, height } = box.style;
    // Its own place and size must stay as they are.
    const unscaled = (length: string) => Number.parseFloat(length) / share;
    setStyles(box, {
      zoom: share.toFixed(4),
      left: unscaled(left),
      top: unscaled(top),
      width: unscaled(width),
      height: unscaled(height),
    });
  }
  return hadRoom;
}

/** A row or a column of things, as flex boxes go. */
export function flexBox(parent: Element, styles: Styles, className = ''): HTMLDivElement {
  return makeBox(parent, className, { display: 'flex', flex: 'none', ...styles });
}

export function makeGlossy(
  parent: Element,
  kind: 'pill' | 'card' | 'round' = 'pill',
  extra = '',
  styles: Styles = {},
): Glossy {
  const el = makeBox(
    parent,
    ['glossy', kind === 'pill' ? '' : kind, extra].filter(Boolean).join(' '),
    styles,
  );
  return { el, shine: makeEl('div', 'shine', el), ...inside(el) };
}

export function makeGhost(
  parent: Element,
  kind: 'pill' | 'card' = 'card',
  extra = '',
  styles: Styles = {},
): Ghost {
  const el = makeBox(parent, ['ghost', kind === 'card' ? kind : '', extra].filter(Boolean).join(' '), styles);
  return { el, ...inside(el) };
}

function inside(el: HTMLElement): { content: HTMLElement } {
  makeEl('div', 'edge', el);
  return { content: makeEl('div', 'gl-c', el) };
}

/** A quiet card for all texts of a scene, and the width that they have on it. */
export function textCard(context: TemplateContext, box: Element): Ghost & { width: number } {
  const { g } = context;
  const width = g.w * byOrientation(context, 1, 0.7, 0.96);
  const padding = unitsFor(context, 72, 70, 60);
  const card = makeGhost(box, 'card', '', { width, flex: 'none', '--r': `${44 * g.u}px` });
  setStyles(card.content, {
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'center',
    gap: 46 * g.u,
    padding,
  });
  return { ...card, width: width - 2 * padding };
}

/** A glossy circle of that size, in pixels or as a length, with something in its middle. */
export function makeRound(parent: Element, size: number | string, extra = '', styles: Styles = {}): Glossy {
  const round = makeGlossy(parent, 'round', extra, { width: size, height: size, flex: 'none', ...styles });
  setStyles(round.content, {
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'center',
    width: '100%',
    height: '100%',
    color: 'var(--acc-ink, white)',
  });
  return round;
}

/** A cross for a problem, or a tick. */
export function markBadge(parent: Element, kind: 'neg' | 'pos', size: number): HTMLDivElement {
  const badge = makeBox(parent, `badge ${kind}`, { width: size, height: size });
  const svg = makeSvgEl('svg', { viewBox: '0 0 24 24', width: size / 2, height: size / 2 }, badge);
  const strokes = kind === 'neg' ? ['M6 6 18 18', 'M18 6 6 18'] : ['M5 12.5 10 17.5 19 7'];
  for (const d of strokes) {
    makeSvgEl(
      'path',
      {
        d,
        fill: 'none',
        stroke: 'currentColor',
        strokeWidth: 3.4,
        strokeLinecap: 'round',
        strokeLinejoin: 'round',
      },
      svg,
    );
  }
  return badge;
}

export function makeChevron(parent: Element, size: number): HTMLDivElement {
  const chevron = makeBox(parent, 'chev', { width: size, height: size });
  const svg = makeSvgEl('svg', { viewBox: '0 0 24 24', width: '100%', height: '100%' }, chevron);
  makeSvgEl(
    'path',
    {
      d: 'M6 9l6 6 6-6',
      fill: 'none',
      stroke: 'currentColor',
      strokeWidth: 2.6,
      strokeLinecap: 'round',
      strokeLinejoin: 'round',
    },
    svg,
  );
  return chevron;
}

/** Gives one element an accent colour of its own. */
export function applyAccentColor(element: HTMLElement, value: unknown, theme: StageTheme): void {
  if (typeof value !== 'string' || !SIX_DIGITS.test(value.trim()) || !isHex(value)) return;
  setStyles(element, accentOverrideVars(value, theme));
}
