// Finds a stretch that was cleaned early in the final transcript. That may differ a little (a piece read again,
// a seam healed), so the stretch is found by its last words and not by its characters.
import { wordForMatch } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

const ANCHOR_WORDS = 5;
const LEAST_REACH_WORDS = 10;
const REACH_SHARE = 0.15;

/** Words that the local passes may have removed from only one of the two texts. */
const FILLERS = new Set(
  splitWords(`um umm uh uhh er erm ah ahh hmm mm like basically actually literally you know i mean so okay ok right
    yeah well just kind sort of and the a
    يعني اه آه ااه امم ممم طب بقى`).map(wordForMatch),
);

interface MeaningWord {
  key: string;
  /** After the word's own punctuation. */
  end: number;
}

export interface AlignedPrefix {
  text: string | null;
  why: string;
}

function meaningWords(text: string): MeaningWord[] {
  const words: MeaningWord[] = [];
  for (const { 0: piece, index } of text.matchAll(/\S+/g)) {
    const key = wordForMatch(piece);
    if (!key || FILLERS.has(key)) continue;
    // A stutter counts once.
    if (words.at(-1)?.key === key) words.pop();
    words.push({ key, end: index + piece.length });
  }
  return words;
}

/** The start of `finalText` that corresponds to `rawPrefix`, or why there is none. */
export function alignPrefixWhy(rawPrefix: string, finalText: string): AlignedPrefix {
  const prefix = rawPrefix.trim();
  const text = finalText.trim();
  if (!prefix || !text) return { text: null, why: 'nothing to align' };
  if (text.startsWith(prefix)) return { text: prefix, why: 'exact' };

  const prefixKeys = meaningWords(prefix).map(({ key }) => key);
  if (prefixKeys.length === 0) return { text: null, why: 'the prefix has too few words' };
  const anchor = prefixKeys.slice(-ANCHOR_WORDS);
  const expected = prefixKeys.length - 1;
  const reach = Math.max(LEAST_REACH_WORDS, Math.ceil(REACH_SHARE * prefixKeys.length));

  const words = meaningWords(text);
  const anchorEndsAt = (last: number) =>
    anchor.every((key, offset) => words[last - anchor.length + 1 + offset]?.key === key);
  for (let distance = 0; distance <= reach; distance++) {
    const last = [expected - distance, expected + distance].find(anchorEndsAt);
    if (last !== undefined) return { text: text.slice(0, words[last]?.end), why: 'aligned' };
  }
  const why = `the prefix's last words ("${anchor.join(' ')}") are not in the release text near word ${expected}`;
  return { text: null, why };
}

export function alignPrefix(rawPrefix: string, finalText: string): string | null {
  return alignPrefixWhy(rawPrefix, finalText).text;
}
