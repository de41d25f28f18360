// Lowers runs of capitals that the recogniser wrote by accident. A run of acronyms stays.
import { trimBothOf } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

/** The fewest words of a shouted run. */
const SHOUT_RUN = 3;

/** No acronym looks like one of these, so one of them shows that the run is a sentence. */
const TELL_WORDS = wordSet(`
  the and or but is are was were be been am to of in on at for with from by as if so that this these those there here
  it its you your we our they their he she my me him her not no do does did have has had will would can could should
  just now all what when why how know say said like about really very even still`);

function isShouted(word: string): boolean {
  return /^\p{Lu}{2,}$/u.test(word.replace(/\P{L}/gu, ''));
}

/** Capitals anyway, or too short to tell. */
function isNeutral(word: string): boolean {
  return /^[ia]$/i.test(word);
}

function isTell(word: string): boolean {
  return TELL_WORDS.has(word.replace(/[^\p{L}'’]/gu, '').toLowerCase());
}

/** The positions of the words that lie in shouted runs. */
function shoutedPositions(words: readonly string[]): Set<number> {
  const positions = new Set<number>();
  for (let start = 0; start < words.length; start++) {
    if (!isShouted(words[start] ?? '')) continue;
    let last = start;
    for (let next = start + 1; next < words.length; next++) {
      const word = words[next] ?? '';
      if (isShouted(word)) last = next;
      else if (!isNeutral(word)) break;
    }
    const run = words.slice(start, last + 1);
    if (run.length >= SHOUT_RUN && run.some(isTell))
      run.forEach((_, offset) => positions.add(start + offset));
    start = last;
  }
  return positions;
}

/** `keepTerms` keep their capitals. `calmed` counts the words lowered. */
export function calmShouting(
  text: string,
  keepTerms: readonly string[] = [],
): { text: string; calmed: number } {
  if (!/\p{Lu}{2}/u.test(text)) return { text, calmed: 0 };
  const words = text.match(/\S+/g) ?? [];
  const shouted = shoutedPositions(words);
  const keep = new Set(keepTerms.map((term) => term.trim().toLowerCase()));
  let position = -1;
  let calmed = 0;
  const result = text.replace(/\S+/g, (word) => {
    if (!shouted.has(++position) || !(isShouted(word) || word === 'A')) return word;
    const lower = word.toLowerCase();
    if (keep.has(lower) || keep.has(trimBothOf(lower, /[^\p{L}\p{N}]/u))) return word;
    calmed++;
    const opensSentence = position === 0 || /[.!?]["'”’)\]]?$/.test(words[position - 1] ?? '');
    const keepsCapital = opensSentence || /^i['’]/.test(lower);
    return keepsCapital ? lower.replace(/\p{Ll}/u, (letter) => letter.toUpperCase()) : lower;
  });
  return { text: result, calmed };
}
