// What every load puts into the dictionary: the built-in brands, the library's mishearings and the user's profile.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import type {
  LexiconEntry,
  LexiconKind,
  LexiconRule,
  LexiconState,
} from '../../../../shared/data/lexicon.ts';
import { partsOfName } from '../../../../shared/language/person-name.ts';
import { normalizePhrase, normalizeToken } from '../../text/words/normalize.ts';
import { LOCKED_BRANDS } from '../library/brands.ts';
import { libraryMishearings } from '../library/library.ts';
import { entryFinder, findEntry, TYPED_BY_USER, upsertEntry, vouchedByUser } from './entries.ts';
import { recordRule } from './rules.ts';

/** What the user deletes of it is not to come back with the next load. Gives the way back. */
export function refuseSeeds(
  state: LexiconState,
  entries: readonly LexiconEntry[],
  rules: readonly LexiconRule[],
): Unsubscribe {
  const brands = new Set(LOCKED_BRANDS.map(normalizeToken));
  const refused = new Set([
    ...entries.map(({ canonical }) => normalizeToken(canonical)).filter((token) => brands.has(token)),
    ...rules.filter(({ source }) => source === 'manual').map(({ from }) => from),
  ]);
  for (const form of state.rejected) refused.delete(form);
  state.rejected.push(...refused);
  return () => {
    state.rejected = state.rejected.filter((form) => !refused.has(form));
  };
}

/** Whether a rule was added. A heard form that the user blocked or rejected is never seeded again. */
function seedRule(
  state: LexiconState,
  heard: string,
  meant: string,
  entry: LexiconEntry | undefined,
): boolean {
  const phrase = normalizePhrase(heard);
  if (entry?.blocked.includes(phrase) || state.rejected.includes(phrase)) return false;
  if (state.rules.some(({ from }) => from === phrase)) return false;
  const options = { source: 'manual', entryId: entry?.id, threshold: 1, confirmNow: true } as const;
  return recordRule(state, heard, meant, options) !== undefined;
}

/** How many brands were added. */
export function seedLockedBrands(state: LexiconState): number {
  const before = state.entries.length;
  const known = entryFinder(state, LOCKED_BRANDS);
  for (const brand of LOCKED_BRANDS) {
    const entry = known(brand);
    if (entry && !vouchedByUser(entry)) entry.locked = true;
    if (!entry && !state.rejected.includes(normalizeToken(brand)))
      upsertEntry(state, brand, { ...TYPED_BY_USER, kind: 'brand', hits: 0 });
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
  // Each load comes by here, and what the user has switched off in the meantime stays off.
  const isThere = (value: string) => {
    const entry = findEntry(state, value);
    return entry !== undefined && vouchedByUser(entry) && entry.canonical === value;
  };
  for (const [kind, values] of groups) {
    for (const value of values.map((each) => each.trim())) {
      if (value && !isThere(value))
        upsertEntry(state, value, { kind, source: 'profile', autoFix: true, locked: true, hits: 0 });
    }
  }
}
