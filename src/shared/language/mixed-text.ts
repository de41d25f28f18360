// Texts in which words of both directions meet. The marks at the edges of such words, as in "C++", ".NET" or "+20 100",
// would go over to the other direction, so each stretch that runs the other way is kept together.
import { isRtl } from './direction.ts';
import { aroundNumbers } from './number-order.ts';

const RTL = String.raw`\p{Script=Arabic}\p{Script=Hebrew}\u0640`;
/** They belong to an Arabic sentence, also between foreign names. */
const ARABIC_SIGNS = '،؛؟';
const BEGINS_OR_GOES_ON_RTL = new RegExp(String.raw`^\P{L}*[${RTL}]|[${ARABIC_SIGNS}]`, 'u');
/** A dot or a bar between blanks parts items, each of which stands for itself. */
const WITHOUT_RTL = new RegExp(String.raw`(?:(?!\s[·•|]\s)[^${RTL}${ARABIC_SIGNS}])+`, 'gu');
const RTL_WORD = `[${RTL}]`;
const RTL_IN_BRACKETS = String.raw`\((?:[^()\p{L}]|${RTL_WORD})*\)`;
/** With what lies between Arabic words, and the number after them. */
const RTL_WORDS = new RegExp(
  String.raw`${RTL_WORD}(?:[^()\p{L}]*(?:${RTL_WORD}|${RTL_IN_BRACKETS}))*(?: \d(?:[\d.,]*\d)?(?![\p{L}\d]))?`,
  'gu',
);

/** A sign that parts what stands for itself, as in "Name / الاسم". */
const BETWEEN_PARTS = String.raw`\s[/·•|]\s`;
const PARTING = new RegExp(BETWEEN_PARTS, 'u');

/** Each line without the parts that follow its first words, which may say the same in another language. */
const openings = (text: string) =>
  text.split('\n').map((line) => line.split(PARTING).find((part) => /\p{L}/u.test(part)) ?? '');

/**
 * Whether a paragraph runs from right to left, in a document that does (`around`) or does not. It runs as it begins: an Arabic
 * sentence may open with a foreign name, so that its whole first part counts.
 */
export function runsRtl(text: string, around: boolean): boolean {
  if (!/\p{L}/u.test(text)) return around;
  return isRtl(openings(text).join('\n')) || (around && BEGINS_OR_GOES_ON_RTL.test(text));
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

const PART_BEGINS = new RegExp(`(?:^|${BETWEEN_PARTS})$`, 'u');
const SENTENCE_ENDS = new RegExp(`^[.!?؟…]+(?=${BETWEEN_PARTS}|$)`, 'u');

/** A sentence that is a part by itself keeps its full stop, as in "Ich komme. / سأحضر." */
function withOwnEnds(pieces: string[]): string[] {
  for (let at = 1; at < pieces.length; at += 2) {
    const [end = ''] = SENTENCE_ENDS.exec(pieces[at + 1] ?? '') ?? [];
    if (!end || !PART_BEGINS.test(pieces[at - 1] ?? '')) continue;
    pieces[at] += end;
    pieces[at + 1] = pieces[at + 1]?.slice(end.length) ?? '';
  }
  return pieces;
}

const WORDS_LOOKED_AT = 40;

/** The text in pieces, of which every second one runs the other way than the text. */
export function aroundOtherWay(text: string, rtl: boolean): string[] {
  const pieces = [''];
  const addOwn = (own: string) => (pieces[pieces.length - 1] += own);
  let end = 0;
  for (const { 0: stretch, index } of text.matchAll(rtl ? WITHOUT_RTL : RTL_WORDS)) {
    addOwn(text.slice(end, index));
    end = index + stretch.length;
    const isOther = !rtl || /\p{L}/u.test(stretch);
    // The words in front say whether a number names something.
    const words = /^[\s:]/.test(stretch) ? text.slice(Math.max(0, index - WORDS_LOOKED_AT), index) : '';
    const [before = '', ...more] =
      isOther && rtl ? coreOf(stretch) : isOther ? ['', stretch, ''] : aroundNumbers(stretch, words);
    addOwn(before);
    pieces.push(...more);
  }
  addOwn(text.slice(end));
  return PARTING.test(text) ? withOwnEnds(pieces) : pieces;
}

export const LEFT_TO_RIGHT_MARK = '\u200E';
export const RIGHT_TO_LEFT_MARK = '\u200F';

/** For programs that know no isolated text: marks at those edges that would go over to the other direction. */
export function heldLeftToRight(words: string): string {
  const start = /^\p{L}/u.test(words) ? '' : LEFT_TO_RIGHT_MARK;
  return start + words + (/\p{L}$/u.test(words) ? '' : LEFT_TO_RIGHT_MARK);
}

const NUMBER_COMES_FIRST = new RegExp(String.raw`^[^${RTL}\p{N}]*\p{N}`, 'u');
const HAS_RTL = new RegExp(RTL_WORD, 'u');

/** The pieces of a text from right to left, for such programs. Else a number behind foreign words would join them, and two such stretches would change places. */
export function heldRightToLeft(pieces: readonly string[]): string[] {
  return pieces.map((piece, at) => {
    if (at % 2 === 1) return heldLeftToRight(piece);
    const isBetween = at < pieces.length - 1 && piece !== '' && !HAS_RTL.test(piece);
    return at > 0 && (isBetween || NUMBER_COMES_FIRST.test(piece)) ? RIGHT_TO_LEFT_MARK + piece : piece;
  });
}
