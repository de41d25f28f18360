// The words of a page, its links, and opening what it keeps folded.
import { allElements, isShown, selectAll } from '../elements/dom.ts';
import { digitsApart, drawnText, isStruck, STRUCK, textOf } from '../elements/drawn-text.ts';
import { nameOf } from '../elements/naming.ts';
import { mainPart } from './main-part.ts';

const SHOWS_MORE = /^(?:(?:show|see|read|view) more|عرض المزيد|اقرأ المزيد)[.…\s]*$/i;
const BUTTON = ':is(button, [role=button]):not(a[href], :disabled)';
const FOLDED_SECTION = '[aria-expanded=false][aria-controls]:not([aria-haspopup], [role=combobox])';

const HERE = '\0';

const unfolded = new WeakSet<Element>();

export interface ReadText {
  text: string;
  /** What stands above the place where the reading begins, such as menus. */
  above: string;
}

function tidy(text: string): string {
  const lines = text.split('\n').map((line) => line.trimEnd());
  return lines
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

function readPage(start?: Element): ReadText {
  const elements = allElements();
  const blindSpots = elements.filter((element) => element.shadowRoot || element instanceof HTMLSlotElement);
  const body = document.body ?? document.documentElement;
  const roots = [body, ...blindSpots.map(({ shadowRoot }) => shadowRoot).filter((root) => root !== null)];
  const insertions = new Map(roots.flatMap((root) => [...digitsApart(root)]));
  if (start) insertions.set(start, HERE);
  const [before = '', text] = drawnText(body, insertions, { blindSpots, struck: elements.filter(isStruck) })
    .split(HERE)
    .map(tidy);
  return text ? { text, above: before } : { text: before, above: '' };
}

const pageText = (): string => readPage().text;

/** From the first element that matches the selector, or from where a person would begin. */
export function readFrom(selector: string): ReadText {
  const chosen = selector ? selectAll(selector).find(isShown) : undefined;
  return readPage(chosen ?? mainPart());
}

export function shows({ text, selector }: { text?: string; selector?: string }): boolean {
  if (selector) return selectAll(selector).some(isShown);
  const plain = (words: string) => words.replaceAll(STRUCK, '').replace(/\s+/g, ' ').toLowerCase();
  return plain(pageText()).includes(plain(text ?? ''));
}

export function links(max: number): { href: string; text: string }[] {
  return selectAll('a[href]')
    .filter((link) => link instanceof HTMLAnchorElement)
    .filter((link) => link.protocol.startsWith('http') && isShown(link))
    .slice(0, max)
    .map((link) => ({ href: link.href, text: textOf(link) || nameOf(link) }));
}

export const showsMore = (element: Element): boolean => SHOWS_MORE.test(textOf(element));

/** This is part of reading, so it presses nothing that could submit a form or leave the page. */
function onlyUnfolds(element: Element): boolean {
  if (element instanceof HTMLButtonElement && element.form && element.type !== 'button') return false;
  return element.matches(BUTTON) && (element.matches(FOLDED_SECTION) || showsMore(element));
}

/** Gives the number of sections that it opened. */
export function unfoldSections(): number {
  const folded = allElements()
    .filter((element) => element instanceof HTMLElement)
    .filter((element) => element.matches('details:not([open])') || onlyUnfolds(element))
    .filter((element) => !unfolded.has(element) && isShown(element));
  for (const element of folded) {
    unfolded.add(element);
    if (element instanceof HTMLDetailsElement) element.open = true;
    else element.click();
  }
  return folded.length;
}
