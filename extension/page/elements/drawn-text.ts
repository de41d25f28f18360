// The words of a page as a person sees them. `innerText` knows most of that, and is quick. It is blind to shadow trees
// and to where digits stand: "$19" with a small raised "99" reads "$1999". Branches that hold either are walked by hand.
import { amountIn } from '../../../src/shared/agent/safety/press.ts';
import { lineage, parentOf, squeeze } from './dom.ts';

/** Words, or how many line breaks there are at least. */
type Piece = string | number;

/** What is written before a node. */
type Insertions = ReadonlyMap<Node, string>;

/** Around words with a line through them, such as an old price. */
export const STRUCK = '~~';

const INLINE = /^(?:inline|contents|ruby|table-cell)/;
const LAYS_OUT_CHILDREN = /^(?:table|flex|grid|inline-flex|inline-grid)/;
/** As shares of the larger digit's height. */
const NOTICED = { lift: 0.1, gap: 0.2, smaller: 0.8 };
/** Where a letter's own line runs, from its lower edge. */
const BASELINE = 0.2;
const NEIGHBOURS = 4;
const CENTS = /^\p{Nd}{2}(?!\p{Nd})/u;
const FRACTION = /^\p{Nd}+\s*[/⁄]/u;
const ENDS_IN_DIGIT = /\p{Nd}$/u;
const BEGINS_WITH_DIGIT = /^\p{Nd}/u;

function textNodes(root: Node): Text[] {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  const found: Text[] = [];
  while (walker.nextNode()) if (walker.currentNode instanceof Text) found.push(walker.currentNode);
  return found;
}

/** Undefined for what is not drawn. */
function boxOf(text: Text, at: number): DOMRect | undefined {
  const letter = document.createRange();
  letter.setStart(text, at);
  letter.setEnd(text, at + 1);
  return letter.getClientRects()[0];
}

/** What sets a digit apart from the one beside it, where only its place on the page does. */
function betweenDigits(one: DOMRect, other: DOMRect, before: string, after: string): string {
  const size = Math.max(one.height, other.height);
  const isBeside = other.top < one.bottom && other.bottom > one.top;
  if (!isBeside) return '';
  if (Math.abs(other.left - one.right) > size * NOTICED.gap) return ' ';
  const line = ({ bottom, height }: DOMRect) => bottom - height * BASELINE;
  const lift = (line(one) - line(other)) / size;
  const amount = (/\S+\s?\S*$/.exec(before)?.[0] ?? '') + (/^\S+\s?\S*/.exec(after)?.[0] ?? '');

  const standsOut = lift > NOTICED.lift || other.height < one.height * NOTICED.smaller;
  if (standsOut && CENTS.test(after) && amountIn(amount)) return '.';
  if (Math.abs(lift) < NOTICED.lift) return '';
  if (other.height > one.height || FRACTION.test(after)) return ' ';
  return lift > 0 ? '^' : '_';
}

/** The last text before this one that is drawn, where no blank comes between them. */
function textBeside(texts: readonly Text[], index: number): Text | undefined {
  const before = texts.slice(Math.max(0, index - NEIGHBOURS), index).filter(({ data }) => data);
  const beside = before.findLast((text) => /\s$/.test(text.data) || boxOf(text, text.length - 1));
  return beside && ENDS_IN_DIGIT.test(beside.data) ? beside : undefined;
}

/** Whether the text has a line or a cell of its own, which sets it apart anyway. */
function isInOwnBlock(text: Text, beside: Text): boolean {
  const own = [...lineage(text.parentElement)].filter((element) => !element.contains(beside));
  return own.some((element) => !/^(?:inline|contents)/.test(getComputedStyle(element).display));
}

/** Where digits of two elements touch in the text, and stand apart or at different heights on the page. */
export function digitsApart(root: Node): Insertions {
  const texts = textNodes(root);
  const found = new Map<Node, string>();
  for (const [index, text] of texts.entries()) {
    const beside = BEGINS_WITH_DIGIT.test(text.data) && textBeside(texts, index);
    const [one, other] = beside ? [boxOf(beside, beside.length - 1), boxOf(text, 0)] : [];
    if (!beside || !one || !other) continue;
    const said = (nodes: Text[]) => nodes.map(({ data }) => data).join('');
    const before = said(texts.slice(Math.max(0, index - NEIGHBOURS), index));
    const mark = betweenDigits(one, other, before, said(texts.slice(index, index + NEIGHBOURS)));
    if (mark && !(mark === ' ' && isInOwnBlock(text, beside))) found.set(text, mark);
  }
  return found;
}

function drawnChildren(element: Element): Node[] {
  if (element instanceof HTMLSlotElement) return element.assignedNodes({ flatten: true });
  return Array.from((element.shadowRoot ?? element).childNodes);
}

function wordsOf(text: Text): string {
  const around = text.parentElement && getComputedStyle(text.parentElement);
  if (around?.visibility === 'hidden') return '';
  if (around?.whiteSpace.startsWith('pre')) return text.data;
  const words = text.data.replace(/\s+/g, ' ');
  return words === ' ' && LAYS_OUT_CHILDREN.test(around?.display ?? '') ? '' : words;
}

const hasLine = (element: Element) => getComputedStyle(element).textDecorationLine.includes('line-through');

/** Whether a line runs through its words that does not begin further out. */
export function isStruck(element: Element): boolean {
  return (
    hasLine(element) && Boolean(element.textContent?.trim()) && !lineage(parentOf(element)).some(hasLine)
  );
}

interface Walk {
  walked: ReadonlySet<Node>;
  insertions: Insertions;
  struck: ReadonlySet<Node>;
  leftOut: ReadonlySet<Node>;
}

function* piecesOf(node: Node, walk: Walk): Generator<Piece> {
  if (walk.leftOut.has(node)) return yield ' ';
  yield walk.insertions.get(node) ?? '';
  if (node instanceof Text) yield wordsOf(node);
  if (node instanceof HTMLBRElement) yield '\n';
  // Its markup would count as text.
  if (!(node instanceof HTMLElement) || node.localName === 'noscript') return;
  const { display } = getComputedStyle(node);
  if (display === 'none') return;
  const breaks = INLINE.test(display) ? 0 : node instanceof HTMLParagraphElement ? 2 : 1;
  yield breaks;
  const line = walk.struck.has(node) ? STRUCK : '';
  yield line;
  if (walk.walked.has(node)) for (const child of drawnChildren(node)) yield* piecesOf(child, walk);
  else yield node.innerText;
  yield line;
  yield display === 'table-cell' && node.nextElementSibling ? '\t' : breaks;
}

/**
 * `blindSpots` are elements whose children `innerText` would not see. Those in `struck` are marked as such, and those in
 * `leftOut` are not there.
 */
export function drawnText(
  root: Element,
  insertions: Insertions,
  {
    blindSpots = [],
    struck = [],
    leftOut = [],
  }: Partial<Record<'blindSpots' | 'struck' | 'leftOut', readonly Element[]>> = {},
): string {
  const hold = [...blindSpots, ...struck, ...leftOut, ...insertions.keys()];
  const walked = new Set(
    hold.flatMap((node) => [...lineage(node instanceof Element ? node : node.parentElement)]),
  );
  // Joined at the end: to look at a text that grows takes longer each time.
  const text: string[] = [];
  let breaks = 0;
  for (const piece of piecesOf(root, {
    walked,
    insertions,
    struck: new Set(struck),
    leftOut: new Set(leftOut),
  })) {
    if (typeof piece === 'number') breaks = Math.max(breaks, piece);
    else if (piece && !(breaks && piece === ' ')) {
      const beginsLine = breaks > 0 || (text.at(-1) ?? '\n').endsWith('\n');
      if (text.length > 0 && breaks > 0) text.push('\n'.repeat(breaks));
      const words = beginsLine ? piece.replace(/^ (?! )/, '') : piece;
      if (words) text.push(words);
      breaks = 0;
    }
  }
  return text.join('');
}

export function textOf(element: Element | null | undefined): string {
  if (!(element instanceof HTMLElement)) return squeeze(element?.textContent);
  const apart = element.firstElementChild ? digitsApart(element) : new Map<Node, string>();
  return squeeze(apart.size > 0 ? drawnText(element, apart) : element.innerText);
}
