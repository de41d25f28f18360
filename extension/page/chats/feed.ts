// The posts of a feed or the comments below a post, as far as the page holds them now.
import { isStamp, isClockTime } from '../../../src/shared/chats/words.ts';
import { BUTTON, isShown, selectAll } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { showsMore } from '../reading/text.ts';
import { phrasesOf } from './phrases.ts';

export interface FeedItem {
  author: string;
  time?: string;
  likes?: number;
  comments?: number;
  shares?: number;
  link?: string;
  text: string;
}

const POST = '[role=article], article';
const COMMENT_NAME = /^(?:comment|reply|تعليق|رد)\b/iu;
const AUTHOR =
  'h1 a, h2 a, h3 a, h4 a, h5 a, h1, h2, h3, h4, h5, [role=heading], strong a, strong, [rel=author]';
const CONTROL = 'button, [role=button], [role=toolbar], [role=menu], form, header';
const COUNTS = {
  likes: /([\d.,]+\s?[km]?)\s*(?:likes?|reactions?|إعجاب)/i,
  comments: /([\d.,]+\s?[km]?)\s*(?:comments?|replies|reply|تعليق)/i,
  shares: /([\d.,]+\s?[km]?)\s*(?:shares?|reposts?|مشاركة)/i,
} as const;
const SCALE: Partial<Record<string, number>> = { k: 1000, m: 1_000_000 };

/** A comment lies within its post, or says what it is. */
function isComment(article: Element): boolean {
  return (
    article.parentElement?.closest(POST) !== null ||
    COMMENT_NAME.test(article.getAttribute('aria-label') ?? '')
  );
}

function countIn(texts: readonly string[], pattern: RegExp): number | undefined {
  const written = texts.map((text) => pattern.exec(text)?.[1]).find(Boolean);
  if (!written) return undefined;
  const scale = SCALE[written.at(-1)?.toLowerCase() ?? ''];
  return scale ? Math.round(parseFloat(written) * scale) : Number(written.replace(/\D/g, ''));
}

function readItem(article: Element): FeedItem {
  const own = (element: Element) => element.closest(POST) === article;
  const author = selectAll(AUTHOR, article).find((element) => own(element) && textOf(element));
  const phrases = phrasesOf(article).filter(({ element }) => own(element));
  const isTime = (text: string) => isStamp(text) || isClockTime(text);
  const stamp = phrases.find(({ element, text }) => element.closest('time') || isTime(text));
  const link = stamp?.element.closest('a') ?? stamp?.element.querySelector('a');
  const labels = selectAll('[aria-label]', article)
    .filter(own)
    .map((element) => element.getAttribute('aria-label') ?? '');
  const facts = [...phrases.map(({ text }) => text), ...labels];
  const isFact = (text: string) =>
    text.length < 40 && Object.values(COUNTS).some((count) => count.test(text));
  const body = phrases.filter(
    (phrase) =>
      !phrase.isIcon &&
      phrase !== stamp &&
      !author?.contains(phrase.element) &&
      !phrase.element.closest(CONTROL) &&
      !isFact(phrase.text),
  );
  return {
    author: textOf(author),
    text: body.map(({ text }) => text).join('\n'),
    ...(stamp && { time: stamp.text }),
    ...(link && { link: link.href }),
    likes: countIn(facts, COUNTS.likes),
    comments: countIn(facts, COUNTS.comments),
    shares: countIn(facts, COUNTS.shares),
  };
}

function articles(what: 'posts' | 'comments'): Element[] {
  return selectAll(POST).filter(
    (article) => isShown(article) && isComment(article) === (what === 'comments'),
  );
}

export function feedItems(what: 'posts' | 'comments'): FeedItem[] {
  return articles(what)
    .map(readItem)
    .filter(({ author, text }) => author || text);
}

const unfolded = new WeakSet<Element>();

/** Presses each "See more" once, and gives how many there were. */
export function unfoldPosts(what: 'posts' | 'comments'): number {
  const buttons = articles(what)
    .flatMap((article) => selectAll(BUTTON, article))
    .filter((button) => button instanceof HTMLElement)
    .filter((button) => showsMore(button) && !unfolded.has(button) && isShown(button));
  for (const button of new Set(buttons)) {
    unfolded.add(button);
    button.click();
  }
  return new Set(buttons).size;
}
