// What every load puts into the dictionary: the built-in brands, the library's mishearings and the user's profile.
import type { LexiconEntry, LexiconKind, LexiconState } from '../../../../shared/data/lexicon.ts';
import { partsOfName } from '../../../../shared/language/person-name.ts';
import { normalizePhrase } from '../../text/words/normalize.ts';
import { BRAND_HOMOPHONES, LOCKED_BRANDS } from '../library/brands.ts';
import { libraryMishearings } from '../library/library.ts';
import { entryFinder, TYPED_BY_USER, upsertEntry } from './entries.ts';
import { recordRule } from './rules.ts';

/** Heard forms whose rules the sweep has deleted, as everyday words. Each start sweeps anew. */
const swept = new Set<string>();

/** The next load, which a newer library brings about, is not to bring them back. */
export function seedNoMore(heardForms: readonly string[]): void {
  for (const form of heardForms) swept.add(form);
}

/** Whether a rule was added. A heard form that the user blocked or rejected is never seeded again. */
function seedRule(
  state: LexiconState,
  heard: string,
  meant: string,
  entry: LexiconEntry | undefined,
): boolean {
  const phrase = normalizePhrase(heard);
  if (swept.has(phrase) || entry?.blocked.includes(phrase) || state.rejected.includes(phrase)) return false;
  if (state.rules.some(({ from }) => from === phrase)) return false;
  const options = { source: 'manual', entryId: entry?.id, threshold: 1, confirmNow: true } as const;
  return recordRule(state, heard, meant, options) !== undefined;
}

/** How many brands were added. */
export function seedLockedBrands(state: LexiconState): number {
  const before = state.entries.length;
  const brands = [...LOCKED_BRANDS, ...BRAND_HOMOPHONES.values()];
  const known = entryFinder(state, brands);
  for (const brand of LOCKED_BRANDS) {
    const entry = known(brand);
    if (entry) entry.locked = true;
    else upsertEntry(state, brand, { ...TYPED_BY_USER, kind: 'brand', hits: 0 });
  }
  const find = state.entries.length > before ? entryFinder(state, brands) : known;
  for (const [heard, brand] of BRAND_HOMOPHONES) {
    const entry = find(brand);
    if (entry) seedRule(state, heard, entry.canonical, entry);
  }
  return state.entries.length - before;
}

/** Adds rules only. A word that the user typed or pinned is theirs, whether or not the library knows it. */
export function seedTermLibrary(state: LexiconState): { rules: number } {
  let rules = 0;
  const mishearings = libraryMishearings();
  const find = entryFinder(state, mishearings.values());
  for (const [heard, meant] of mishearings) {
    if (seedRule(state, heard, meant, find(meant))) rules++;
  }
  return { rules };
}

export function syncProfileEntries(state: LexiconState): void {
  const { fullName, nicknames, company, domains, emails, handles, people, projects } = state.profile;
  const groups: [LexiconKind, string[]][] = [
    ['name', [fullName, ...partsOfName(fullName).filter((part) => part.length > 2), ...nicknames]],
    ['brand', [company]],
    ['domain', domains],
    ['email', emails],
    ['handle', handles],
    ['name', people],
    ['product', projects],
  ];
  for (const [kind, values] of groups) {
    for (const value of values) {
      if (value.trim())
        upsertEntry(state, value, { kind, source: 'profile', autoFix: true, locked: true, hits: 0 });
    }
  }
}
