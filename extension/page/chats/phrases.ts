// Takes a piece of a page apart into its phrases: what stands together, and the marks beside it.
import { isClockTime, statusWord } from '../../../src/shared/chats/words.ts';
import { squeeze } from '../elements/dom.ts';

export interface Phrase {
  element: Element;
  text: string;
  /** It names a picture, such as the ticks of a message. */
  isIcon: boolean;
}

const ICON = 'svg, img, [role=img], [data-icon]';
const LINE_BREAK = /[ \t]*\n[ \t]*/g;

function isInline(element: Element): boolean {
  return /^(?:inline|contents|ruby)/.test(getComputedStyle(element).display);
}

/** Its text, with the pictures that stand for emojis. */
function wordsOf(node: Node): string {
  if (node instanceof Text) return node.data.replace(/\s+/g, ' ');
  if (node instanceof HTMLBRElement) return '\n';
  if (node instanceof HTMLImageElement) return node.alt;
  return Array.from(node.childNodes, wordsOf).join('');
}

function iconName(element: Element): string {
  const title = element.querySelector('title')?.textContent;
  return squeeze(element.getAttribute('aria-label') ?? element.getAttribute('alt') ?? title);
}

/** The time or the ticks of a message, which may stand right behind its words. */
function isMark(element: Element): boolean {
  if (element.matches(ICON)) return statusWord(iconName(element)) !== '';
  const text = squeeze(element.textContent);
  return element.childElementCount === 0 && (isClockTime(text) || statusWord(text) !== '');
}

/** A run of text, which may hold links and bold words. */
function isOnePhrase(element: Element): boolean {
  return Array.from(element.querySelectorAll('*')).every((inner) => isInline(inner) && !isMark(inner));
}

export function phrasesOf(element: Element): Phrase[] {
  if (!element.checkVisibility({ visibilityProperty: true })) return [];
  if (!squeeze(element.textContent) || element.matches(ICON)) {
    const named = element.matches('[aria-label], [alt], svg') ? iconName(element) : '';
    if (named) return [{ element, text: named, isIcon: true }];
    return Array.from(element.children).flatMap(phrasesOf);
  }
  if (isOnePhrase(element)) {
    const text = wordsOf(element).replace(LINE_BREAK, '\n').trim();
    return text ? [{ element, text, isIcon: false }] : [];
  }
  return Array.from(element.childNodes).flatMap((node) => {
    if (node instanceof Element) return phrasesOf(node);
    const text = squeeze(node.textContent);
    return node instanceof Text && text ? [{ element, text, isIcon: false }] : [];
  });
}
