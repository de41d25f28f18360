// How the ledger tidies, identifies and compares texts.
import { longWords } from '../../../../shared/language/search.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const KEY_CHARS = 120;

const STOP_WORDS = wordSet(`
  the and for with from into that this then them their your you all each every his her its are was were will have has
  had not but out about after before open opened read check checked make made new one two some`);

/** Safe on one line of TASK.md, whose data stands in comments. */
export function oneLine(text: string): string {
  return text
    .replace(/[\r\n\t]+|<!--|-->/g, ' ')
    .replace(/\s{2,}/g, ' ')
    .trim();
}

export function keyOf(text: string): string {
  return cutText(plainWords(text), KEY_CHARS);
}

export function wordsOf(text: string): Set<string> {
  return longWords(text).difference(STOP_WORDS);
}

/** How many words two texts have in common. */
export function sharedWords(first: string, second: string): number {
  return wordsOf(first).intersection(wordsOf(second)).size;
}

/** The first of the things with the highest score, when that score is at least `least`. */
export function bestOf<T>(things: readonly T[], score: (thing: T) => number, least: number): T | null {
  const [best] = things
    .map((thing) => ({ thing, score: score(thing) }))
    .sort((first, second) => second.score - first.score);
  return best && best.score >= least ? best.thing : null;
}
