// Dictionaries for tests and benchmarks.
import { TYPED_BY_USER, upsertEntry } from '../../../src/main/language/lexicon/records/entries.ts';
import { recordRule } from '../../../src/main/language/lexicon/records/rules.ts';
import { emptyState, type LexiconEntry, type LexiconState } from '../../../src/shared/data/lexicon.ts';
import { upperFirst } from '../../../src/shared/text/strings.ts';

type EntrySketch = string | (Partial<LexiconEntry> & { canonical: string });

/** The entries in the order given, as typed by the user unless they say otherwise; `rules` maps heard to meant. */
export function lexiconOf(entries: EntrySketch[], rules: Record<string, string> = {}): LexiconState {
  const state = emptyState();
  for (const sketch of entries.toReversed()) {
    const fields = typeof sketch === 'string' ? { canonical: sketch } : sketch;
    Object.assign(upsertEntry(state, fields.canonical, TYPED_BY_USER), fields);
  }
  for (const [heard, meant] of Object.entries(rules))
    recordRule(state, heard, meant, { source: 'manual', threshold: 1 });
  return state;
}

/** What makes an entry one that the user has not vouched for. */
export const MINED = { source: 'learned', locked: false } as const;

const SYLLABLES = 'zor vek pla mun tri kho sab len dra fio gup nar wex bil jov qua ryn tesh'.split(' ');

/** A different invented name for every number up to 5,831. */
export function inventedName(number: number): string {
  const base = SYLLABLES.length;
  const word = [1, base, base * base].map((place) => SYLLABLES[Math.floor(number / place) % base]).join('');
  return upperFirst(word);
}
