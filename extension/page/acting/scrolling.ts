// Scrolling whatever it is that scrolls: the window or, in most web apps, a panel inside it.
import { allElements, faceOf, isInView } from '../elements/dom.ts';

/** Less than a screen, so that a line cut by the edge is seen whole once. */
const SCREEN_SHARE = 0.85;
const SLACK_PX = 4;

export interface ScrollPosition {
  y: number;
  height: number;
}

export function hasMore(element: Element): boolean {
  return element.scrollHeight > element.clientHeight + SLACK_PX;
}

function scroller(): Element {
  const page = document.scrollingElement ?? document.documentElement;
  if (hasMore(page)) return page;
  const area = (element: Element) => element.clientWidth * element.clientHeight;
  const panels = allElements().filter(
    (element) =>
      hasMore(element) && /auto|scroll/.test(getComputedStyle(element).overflowY) && isInView(element),
  );
  return panels.toSorted((one, other) => area(other) - area(one))[0] ?? page;
}

export function scrollPosition(): ScrollPosition {
  const { scrollTop, scrollHeight } = scroller();
  return { y: Math.max(0, Math.round(scrollTop)), height: scrollHeight };
}

export function scrollTo(y: number): void {
  scroller().scrollTo({ top: y, behavior: 'instant' });
}

export function scroll({
  direction,
  by,
}: {
  direction: string;
  by?: number;
}): ScrollPosition & { moved: boolean } {
  const panel = scroller();
  const step = by ?? panel.clientHeight * SCREEN_SHARE;
  const moves: Partial<Record<string, ScrollToOptions>> = {
    down: { top: step },
    up: { top: -step },
    right: { left: step },
    left: { left: -step },
    bottom: { top: panel.scrollHeight },
    top: { top: -panel.scrollHeight },
  };
  const move = moves[direction];
  if (!move) throw new Error(`"${direction}" is not a direction — use ${Object.keys(moves).join(', ')}`);
  const { scrollTop, scrollLeft } = panel;
  panel.scrollBy({ ...move, behavior: 'instant' });
  return { ...scrollPosition(), moved: panel.scrollTop !== scrollTop || panel.scrollLeft !== scrollLeft };
}

export function bringIntoView(element: Element): void {
  faceOf(element).scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' });
}
