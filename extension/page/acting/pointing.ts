// Where an element is, and clicking or hovering there the way a mouse would.
import type { Point, Rect } from '../../../src/shared/geometry/rect.ts';
import { find, type Target } from '../elements/controls.ts';
import { elementAt, faceOf, isShown, isWithin, selectAll, sightOf } from '../elements/dom.ts';
import type { Sight } from '../elements/sight.ts';
import { isDisabled, nameOf, roleOf, shownNameOf } from '../elements/naming.ts';
import { checkUnchanged } from '../elements/refs.ts';
import { submitsFilled } from './filled-forms.ts';
import { linkToFollow } from './press-kind.ts';
import { bringIntoView } from './scrolling.ts';

const ARRIVING = ['pointerover', 'pointerenter', 'mouseover', 'mouseenter', 'pointermove', 'mousemove'];

export interface Placement {
  name: string;
  client: Point;
  bounds: Rect;
  /** Why it cannot be pointed at. */
  reason?: string;
  /** It is a link to follow, and no button. */
  isLink: boolean;
}

/** A link that wraps has a hole in the middle of its box, so its first line is taken. */
function middleOf(element: Element): Point {
  const face = faceOf(element);
  const { left, top, width, height } = face.getClientRects()[0] ?? face.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

function whyUnreachable(element: Element): string | undefined {
  const name = `"${nameOf(element)}"`;
  if (isDisabled(element)) return `${name} is disabled`;
  if (!isShown(element)) return `${name} is hidden`;
  const { x, y } = middleOf(element);
  const top = elementAt(x, y);
  if (!top || isWithin(top, faceOf(element)) || isWithin(element, top)) return undefined;
  if (top.closest('label')?.control === element) return undefined;
  return `${name} is covered by "${nameOf(top) || top.localName}"`;
}

function aimAt(target: Target): Element {
  const element = find(target);
  if (target.ref !== undefined) checkUnchanged(target.ref, element);
  bringIntoView(element);
  return element;
}

export function place(target: Target): Placement {
  const element = aimAt(target);
  const { x, y, width, height } = faceOf(element).getBoundingClientRect();
  return {
    name: nameOf(element),
    client: middleOf(element),
    bounds: { x, y, width, height },
    reason: whyUnreachable(element),
    isLink: linkToFollow(element) !== null,
  };
}

/** The element that shows this document's frame number `index`. */
function frameElement(index: number): Element | undefined {
  return selectAll('iframe').find(
    (element) => element instanceof HTMLIFrameElement && element.contentWindow === window.frames[index],
  );
}

export function frameSight(index: number): Sight {
  const frame = frameElement(index);
  return frame ? sightOf(frame) : 'inView';
}

/** Where the content of a frame begins. */
export function frameCorner(index: number): Point | null {
  const frame = frameElement(index);
  if (!frame) return null;
  const { left, top } = frame.getBoundingClientRect();
  const { paddingLeft, paddingTop } = getComputedStyle(frame);
  return {
    x: left + frame.clientLeft + parseFloat(paddingLeft),
    y: top + frame.clientTop + parseFloat(paddingTop),
  };
}

export function windowGeometry() {
  return { window: { screenX, screenY, outerWidth, outerHeight, innerWidth, innerHeight }, devicePixelRatio };
}

/** False when the page prevented the event's default action. */
function fire(element: Element, type: string, { x, y }: Point): boolean {
  const Kind = type.startsWith('mouse') ? MouseEvent : PointerEvent;
  const init: PointerEventInit = {
    bubbles: !type.endsWith('enter'),
    cancelable: true,
    composed: true,
    view: window,
    clientX: x,
    clientY: y,
    buttons: type.endsWith('down') ? 1 : 0,
    detail: 1,
    pointerId: 1,
    pointerType: 'mouse',
    isPrimary: true,
  };
  return element.dispatchEvent(new Kind(type, init));
}

export function press(element: Element): void {
  const point = middleOf(element);
  const under = elementAt(point.x, point.y);
  // As with a mouse, the innermost element gets the events, unless it is a control of its own.
  const innerControl = under?.closest('a, button, input');
  const isAnother = innerControl && !isWithin(element, innerControl);
  const hit = under && isWithin(under, element) && !isAnother ? under : element;
  for (const type of [...ARRIVING, 'pointerdown']) fire(hit, type, point);
  if (fire(hit, 'mousedown', point) && element instanceof HTMLElement) element.focus({ preventScroll: true });
  for (const type of ['pointerup', 'mouseup', 'click']) fire(hit, type, point);
}

function reach(target: Target): Element {
  const element = aimAt(target);
  const reason = whyUnreachable(element);
  if (reason) throw new Error(reason);
  return element;
}

/** With a link of our own, so that no script of the page hears of it, and takes the click for something else. */
function follow(link: HTMLAnchorElement): string | undefined {
  const { href, target, rel, download, referrerPolicy } = link;
  if (target === '_blank') return href;
  const own = document.createElement('a');
  Object.assign(own, { href, target, rel, referrerPolicy });
  // Mostly it has no value.
  if (link.hasAttribute('download')) own.download = download;
  own.click();
  return undefined;
}

interface Clicked {
  clicked: string;
  role: string;
  /** It submitted a form that was filled for the agent. */
  submitted?: true;
  /** The address of a link meant for a new tab, which a browser lets no script's click open. */
  opens?: string;
}

export function click(target: Target): Clicked {
  const element = reach(target);
  const answer = { clicked: shownNameOf(element), role: roleOf(element) };
  const link = linkToFollow(element);
  if (link) return { ...answer, opens: follow(link) };
  return { ...answer, submitted: submitsFilled(() => press(element)) || undefined };
}

export function hover(target: Target): { hovered: string } {
  const element = reach(target);
  for (const type of ARRIVING) fire(element, type, middleOf(element));
  return { hovered: nameOf(element) };
}
