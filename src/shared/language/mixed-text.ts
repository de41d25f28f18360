// Texts in which words of both directions meet. The marks at the edges of such words, as in "C++", ".NET" or "+20 100",
// would go over to the other direction, so each stretch that runs the other way is kept together.
import { isRtl } from './direction.ts';
import { aroundNumbers } from './number-order.ts';

const RTL = String.raw`\p{Script=Arabic}\p{Script=Hebrew}\u0640`;
const FIRST_LETTER_IS_RTL = new RegExp(String.raw`^\P{L}*[${RTL}]`, 'u');
/** A dot or a bar between blanks parts items, each of which stands for itself. */
const WITHOUT_RTL = new RegExp(String.raw`(?:(?!\s[·•|]\s)[^${RTL}])+`, 'gu');
const RTL_WORD = `[${RTL}]`;
const RTL_IN_BRACKETS = String.raw`\((?:[^()\p{L}]|${RTL_WORD})*\)`;
/** With what lies between Arabic words, and the number after them. */
const RTL_WORDS = new RegExp(
  String.raw`${RTL_WORD}(?:[^()\p{L}]*(?:${RTL_WORD}|${RTL_IN_BRACKETS}))*(?: \d(?:[\d.,]*\d)?(?![\p{L}\d]))?`,
  'gu',
);

/** Whether a paragraph runs from right to left, in a document that does (`around`) or does not. */
export function runsRtl(text: string, around: boolean): boolean {
  if (!/\p{L}/u.test(text)) return around;
  return isRtl(text) || (around && FIRST_LETTER_IS_RTL.test(text));
}

/** Whole sentences in quotes or brackets keep their full stop. */
const ENCLOSED = /^([\s:،,]*["'“„«([])(.+)(["'”“»)\]][\s\p{P}]*)$/su;
const EDGE = String.raw`[\s"'“”„«»،؛؟,;:!?…]`;
/** A sign with blanks around it joins what stands on both sides. */
const ALONE = String.raw`[^\p{L}\p{N}\s]+`;
const WITH_EDGES = new RegExp(
  String.raw`^((?:${EDGE}|${ALONE}(?=\s)|[(\[](?=[^)\]]{0,200}$))*)(.*?)((?:${EDGE}|[.–—-]|(?<=\s)${ALONE})*)$`,
  'su',
);

/** The words of a stretch without what belongs to the sentence around them. */
function coreOf(stretch: string): [before: string, words: string, after: string] {
  const [, before = '', words = '', after = ''] = ENCLOSED.exec(stretch) ??
    WITH_EDGES.exec(stretch) ?? ['', '', stretch, ''];
  // A bracket that was opened before the stretch is none of its own.
  const own = words.includes('(') ? words : words.replace(/\)$/, '');
  return [before, own, words.slice(own.length) + after];
}

/** The text in pieces, of which every second one runs the other way than the text. */
export function aroundOtherWay(text: string, rtl: boolean): string[] {
  const pieces = [''];
  const addOwn = (own: string) => (pieces[pieces.length - 1] += own);
  let end = 0;
  for (const { 0: stretch, index } of text.matchAll(rtl ? WITHOUT_RTL : RTL_WORDS)) {
    addOwn(text.slice(end, index));
    end = index + stretch.length;
    const isOther = !rtl || /\p{L}/u.test(stretch);
    const [before = '', ...more] =
      isOther && rtl ? coreOf(stretch) : isOther ? ['', stretch, ''] : aroundNumbers(stretch);
    addOwn(before);
    pieces.push(...more);
  }
  addOwn(text.slice(end));
  return pieces;
}

export const LEFT_TO_RIGHT_MARK = '\u200E';
export const RIGHT_TO_LEFT_MARK = '\u200F';

/** For programs that know no isolated text: marks at those edges that would go over to the other direction. */
export function heldLeftToRight(words: string): string {
  const start = /^\p{L}/u.test(words) ? '' : LEFT_TO_RIGHT_MARK;
  return start + words + (/\p{L}$/u.test(words) ? '' : LEFT_TO_RIGHT_MARK);
}
