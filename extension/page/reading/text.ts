// The words of a page, its links, and opening what it keeps folded.
import { allElements, isShown, lineage, selectAll, textOf } from '../elements/dom.ts';
import { nameOf } from '../elements/naming.ts';

const SHOWS_MORE = /^(?:(?:show|see|read|view) more|عرض المزيد|اقرأ المزيد)[.…\s]*$/i;
const BUTTON = ':is(button, [role=button]):not(a[href], :disabled)';
const FOLDED_SECTION = '[aria-expanded=false][aria-controls]:not([aria-haspopup], [role=combobox])';

const unfolded = new WeakSet<Element>();

function drawnChildren(element: Element): Node[] {
  if (element instanceof HTMLSlotElement) return element.assignedNodes({ flatten: true });
  return Array.from((element.shadowRoot ?? element).childNodes);
}

/** `innerText` is quick but blind to shadow trees, so only the branches that hold one are walked by hand. */
export function pageText(): string {
  const blindSpots = allElements().filter(
    (element) => element.shadowRoot || element instanceof HTMLSlotElement,
  );
  const walked = new Set(blindSpots.flatMap((element) => [...lineage(element)]));

  function read(node: Node): string {
    if (node instanceof Text) return node.data.replace(/\s+/g, ' ');
    if (!(node instanceof HTMLElement)) return '';
    const { display } = getComputedStyle(node);
    if (display === 'none') return '';
    const text = walked.has(node) ? drawnChildren(node).map(read).join('') : node.innerText;
    return /^(?:inline|contents)/.test(display) ? text : `\n${text}\n`;
  }
  const lines = read(document.body ?? document.documentElement).split('\n');
  return lines
    .map((line) => line.trimEnd())
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

export function shows({ text, selector }: { text?: string; selector?: string }): boolean {
  if (selector) return selectAll(selector).some(isShown);
  const plain = (words: string) => words.replace(/\s+/g, ' ').toLowerCase();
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
