// The words by which a skill is matched to a request.
import { wordSet } from '../../text/word-sets.ts';
import { searchForm } from '../../language/search.ts';

const MAX_KEYWORDS = 16;
const MIN_KEYWORD_CHARS = 3;
/** Shorter words that end in "s" are seldom plurals. */
const MIN_PLURAL_CHARS = 5;
const TOKEN = /[\p{L}\p{N}+#]{2,}/gu;

const STOP_WORDS = wordSet(`
  the and for with that this from into then them they their there what when where which will would could should
  have has had about after before your you mine please just also make want need some more most very like get got
  can use using used ask asks asked whenever time any it its is are was were be been being to of in on at by as
  or an a do does did done my me i we our us not no yes if so all one two`);

function singular(token: string): string {
  return token.length >= MIN_PLURAL_CHARS && token.endsWith('s') && !token.endsWith('ss')
    ? token.slice(0, -1)
    : token;
}

/** In their order, repeats included. */
export function skillTokens(text: string): string[] {
  return (searchForm(text).match(TOKEN) ?? []).filter((token) => !STOP_WORDS.has(token)).map(singular);
}

export function keywordsOf(text: string): string[] {
  return [...new Set(skillTokens(text))]
    .filter((token) => token.length >= MIN_KEYWORD_CHARS)
    .slice(0, MAX_KEYWORDS);
}
