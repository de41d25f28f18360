// Which word of a headline is coloured and underlined.
import { wordSet } from '../../../shared/text/word-sets.ts';

/** Fewer words than this have no accent of their own choosing. */
const MIN_WORDS = 3;

/** Between words that stay on one line. A telephone number is one word. */
const WITHIN = /\u00A0(?![^\u2066]*\u2069)/;

/** What two spellings of a word have in common. */
function wordKey(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}

/** Words of grammar, which say nothing without the others. */
const GRAMMAR = wordSet(
  `a an the this that these those i me my we us our you your he him his she her it its they them their who what which
  to of in on at by for from with without into onto over under up down out off about after before through until than
  and or nor but so if as is are am was were be been do does did have has had will would can could not
  من في على إلى الى عن مع ب ل أو او ثم هو هي هم أنا انا نحن إحنا احنا أنت انت انتو هذا هذه ده دي ذلك التي الذي اللي
  له لها لهم لك لكم لنا لي به بها معه معها معنا معك معكم فيه فيها عليه عليها عليك عليكم منه منها منك منكم قد لا ما`,
);
const JOINS = /^(?:and|or|nor|&|\+|أو|او|و)$/i;

/** "Lina, Omar and Sara", "لينا وعمر": to accent one of them would set it before the others. */
function endsList(words: readonly string[]): boolean {
  const [before = '', last = ''] = words.slice(-2);
  return (
    JOINS.test(before) || /^و\p{L}{2}/u.test(last) || words.filter((word) => /[,،]$/.test(word)).length > 1
  );
}

/**
 * -1 for none. An automatic accent is that of the last word, if it says something by itself. What stays on one line, such as "May 12", is accented as a
 * whole, but is still several words.
 */
export function accentIndex(wholes: readonly string[], accent = '', isAutomatic = false): number {
  const wanted = wordKey(accent);
  const words = wholes.map((whole) => whole.split(WITHIN));
  const exact = accent ? words.findIndex((own) => own.map(wordKey).includes(wanted)) : -1;
  const found = exact === -1 && wanted ? wholes.findIndex((whole) => wordKey(whole).includes(wanted)) : exact;
  if (found !== -1) return found;
  const saysLittle = GRAMMAR.has(wordKey(wholes.at(-1) ?? '')) || endsList(wholes);
  return isAutomatic && words.flat().length >= MIN_WORDS && !saysLittle ? wholes.length - 1 : -1;
}
