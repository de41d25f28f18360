// Walking a page as it is drawn, shadow trees included, and telling what can be seen.
import { collapseSpaces } from '../../../src/shared/text/strings.ts';
import type { Sight } from './sight.ts';

export const BUTTON = 'button, [role=button]';

export function squeeze(text: string | null | undefined): string {
  return collapseSpaces(text ?? '');
}

/** Every element under `root` in document order, with the contents of open shadow trees. */
export function allElements(root: ParentNode = document, found: Element[] = []): Element[] {
  for (const element of root.querySelectorAll('*')) {
    found.push(element);
    if (element.shadowRoot) allElements(element.shadowRoot, found);
  }
  return found;
}

/** Matches in shadow trees come last. */
export function selectAll(selector: string, root: ParentNode = document): Element[] {
  const matches = Array.from(root.querySelectorAll(selector));
  for (const { shadowRoot } of root.querySelectorAll('*')) {
    if (shadowRoot) matches.push(...selectAll(selector, shadowRoot));
  }
  return matches;
}

export function parentOf(element: Element): Element | null {
  return element.parentNode instanceof ShadowRoot ? element.parentNode.host : element.parentElement;
}

/** The element itself, then outwards. */
export function* lineage(element: Element | null): Generator<Element> {
  for (let at = element; at; at = parentOf(at)) yield at;
}

export function isWithin(element: Element, outer: Element): boolean {
  return lineage(element).some((at) => at === outer);
}

function isDrawn(element: Element): boolean {
  if (!element.checkVisibility({ visibilityProperty: true })) return false;
  const { width, height } = element.getBoundingClientRect();
  return width > 1 && height > 1;
}

/** What the person sees of a control. A styled check box hides its input and shows only the label. */
export function faceOf(element: Element): Element {
  const labels = element instanceof HTMLInputElement && !isDrawn(element) ? element.labels : null;
  return Array.from(labels ?? []).find(isDrawn) ?? element;
}

export function isShown(element: Element): boolean {
  return isDrawn(element) || faceOf(element) !== element;
}

export function isInView(element: Element): boolean {
  const { top, left, bottom, right } = faceOf(element).getBoundingClientRect();
  return bottom > 0 && right > 0 && top < innerHeight && left < innerWidth;
}

export function sightOf(element: Element): Sight {
  if (!isInView(element)) return 'away';
  const liesOver = lineage(element).some(
    (at) => at.matches(':modal, :popover-open') || getComputedStyle(at).position === 'fixed',
  );
  return liesOver ? 'over' : 'inView';
}

export function focusedElement(): Element | null {
  let focused = document.activeElement;
  while (focused?.shadowRoot?.activeElement) focused = focused.shadowRoot.activeElement;
  return focused;
}

export function elementAt(x: number, y: number): Element | null {
  let found = document.elementFromPoint(x, y);
  for (;;) {
    const inner = found?.shadowRoot?.elementFromPoint(x, y);
    if (!inner || inner === found) return found;
    found = inner;
  }
}

/** The elements that an attribute such as aria-labelledby names. */
export function referredTo(element: Element, attribute: string): Element[] {
  const root = element.getRootNode();
  const scope = root instanceof ShadowRoot ? root : document;
  const ids = element.getAttribute(attribute)?.split(/\s+/) ?? [];
  return ids.map((id) => scope.getElementById(id)).filter((found) => found !== null);
}
