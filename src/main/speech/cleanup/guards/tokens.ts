// The words of a text as the guards compare them, and the classes of word that they treat specially.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';

const RUN = String.raw`[\p{L}\p{N}][\p{L}\p{N}\p{M}]*`;
const WORD = new RegExp(`${RUN}(?:['’ʼ]${RUN})*`, 'gu');
const PLAIN_KEY = /^[a-z0-9]+$/;

export interface Token {
  text: string;
  /** The folded form. That of "don't" is "don t". */
  key: string;
  start: number;
  end: number;
}

function keyOf(word: string): string {
  const lower = word.toLowerCase();
  return PLAIN_KEY.test(lower) ? lower : normalizeForMatch(lower.replace(/[’ʼ]/g, "'"));
}

export function tokensOf(text: string): Token[] {
  return Array.from(text.matchAll(WORD), ({ 0: word, index }) => ({
    text: word,
    key: keyOf(word),
    start: index,
    end: index + word.length,
  }));
}

export function keysOf(tokens: readonly Token[]): string[] {
  return tokens.map(({ key }) => key);
}

/** The keys of every word of the texts. */
export function keySet(...texts: readonly string[]): ReadonlySet<string> {
  return new Set(texts.flatMap((text) => keysOf(tokensOf(text))));
}

export function hasDigit(text: string): boolean {
  return /\p{N}/u.test(text);
}

/** Words that a clean-up may leave out without losing anything. */
export const FILLERS = keySet(
  `um umm uh uhh er erm ah ahh hmm mm mhm eh aha ha haha huh like basically actually literally right okay ok so well
  you know i mean sort kind of just yeah oh anyway anyways and the a an but or to it is that then really very`,
  'يعني طب كده كدا بقى بقا اه آه ايوه أيوه يا خلاص بس اصلا أصلا طيب ماشي تمام ده دي دا',
);

/** Words that a proofreader may add. */
export const GRAMMAR_WORDS = keySet(
  `a an the is are was were be been am do does did have has had will would can could should to of in on for with at
  by from that it its this there and but or not i you he she we they me my your our their him her them us what which
  who how why when where if as so though although because then also even just about into than up out s ll re ve d t m
  being these those some all any each both one ones more most very let`,
);

export const ARTICLES = keySet('the a an');
