// Finding, adding and removing the dictionary's entries. Every operation changes the state in place.
import type {
  LexiconEntry,
  LexiconKind,
  LexiconSource,
  LexiconState,
} from '../../../../shared/data/lexicon.ts';
import { normalizePhrase, normalizeToken } from '../../text/words/normalize.ts';
import { nowIso, recordId } from './stamps.ts';

export interface EntryOptions {
  kind?: LexiconKind;
  source?: LexiconSource;
  autoFix?: boolean;
  locked?: boolean;
  hits?: number;
}

/** A word that the user typed or approved. */
export const TYPED_BY_USER = { source: 'manual', autoFix: true, locked: true } as const;

/** A word that the user corrected by hand or spelled out. */
export const CORRECTED_BY_USER = { source: 'edit', autoFix: true, locked: true } as const;

/** The first shape that fits names the kind. */
const KIND_SHAPES: readonly (readonly [LexiconKind, RegExp])[] = [
  ['email', /^[^\s@]+@[^\s@]+\.[^\s@]+$/],
  ['handle', /^@[\w.]+$/],
  ['domain', /^(?:https?:\/\/)?[\w-]+(?:\.[\w-]+)+(?:\/\S*)?$/],
  ['brand', /^[A-Z][a-z]+[A-Z]/],
  ['name', /^[A-Z][a-z]+(?:\s[A-Z][a-z]+)*$/],
];

export function inferKind(text: string): LexiconKind {
  return KIND_SHAPES.find(([, shape]) => shape.test(text.trim()))?.[0] ?? 'term';
}

interface SpellingForms {
  spelling: string;
  token: string;
  phrase: string;
}

const knownForms = new WeakMap<LexiconEntry, SpellingForms>();

/** Remembered until the entry is respelled: normalising thousands of spellings is most of the cost of a search. */
export function formsOf(entry: LexiconEntry): SpellingForms {
  const spelling = entry.canonical;
  let forms = knownForms.get(entry);
  if (forms?.spelling !== spelling) {
    forms = { spelling, token: normalizeToken(spelling), phrase: normalizePhrase(spelling) };
    knownForms.set(entry, forms);
  }
  return forms;
}

export function isHandle(spelling: string): boolean {
  return spelling.startsWith('@');
}

/** "@nadia" and "Nadia" normalise alike, but are two entries: one must not respell the other. */
export function findEntry(state: LexiconState, text: string): LexiconEntry | undefined {
  const token = normalizeToken(text);
  const handle = isHandle(text.trim());
  return state.entries.find(
    (entry) =>
      (formsOf(entry).token === token || entry.variants.includes(token)) &&
      isHandle(entry.canonical) === handle,
  );
}

/** `findEntry` for many texts at once, over the entries as they are now: a search for each would pass over all of them. */
export function entryFinder(
  { entries }: LexiconState,
  texts: Iterable<string>,
): (text: string) => LexiconEntry | undefined {
  const wanted = new Set(Array.from(texts, normalizeToken));
  const words = new Map<string, LexiconEntry>();
  const handles = new Map<string, LexiconEntry>();
  const among = (spelling: string) => (isHandle(spelling) ? handles : words);
  function enter(form: string, entry: LexiconEntry): void {
    if (!wanted.has(form)) return;
    const found = among(entry.canonical);
    if (!found.has(form)) found.set(form, entry);
  }
  for (const entry of entries) {
    enter(formsOf(entry).token, entry);
    for (const variant of entry.variants) enter(variant, entry);
  }
  return (text) => among(text.trim()).get(normalizeToken(text));
}

export function entryById(state: LexiconState, id: string | undefined): LexiconEntry | undefined {
  return id ? state.entries.find((entry) => entry.id === id) : undefined;
}

function isUserSource(source: LexiconSource | undefined): source is 'manual' | 'profile' | 'edit' {
  return source === 'manual' || source === 'profile' || source === 'edit';
}

export function vouchedByUser(entry: LexiconEntry): boolean {
  return entry.locked || isUserSource(entry.source);
}

function strengthen(entry: LexiconEntry, spelling: string, options: EntryOptions): LexiconEntry {
  entry.hits += options.hits ?? 1;
  entry.lastSeenAt = nowIso();
  if (options.locked) entry.locked = true;
  if (options.autoFix) entry.autoFix = true;
  if (isUserSource(options.source) && entry.canonical !== spelling) {
    entry.canonical = spelling;
    entry.source = options.source;
  }
  return entry;
}

/** Adds the spelling, or strengthens the entry that it already has. Only the user's own sources respell one. */
export function upsertEntry(state: LexiconState, text: string, options: EntryOptions = {}): LexiconEntry {
  const canonical = text.trim();
  const found = findEntry(state, canonical);
  if (found) return strengthen(found, canonical, options);

  const now = nowIso();
  const entry: LexiconEntry = {
    id: recordId('lex'),
    canonical,
    kind: options.kind ?? inferKind(canonical),
    variants: [],
    blocked: [],
    hits: options.hits ?? 1,
    fixes: 0,
    autoFix: options.autoFix ?? true,
    locked: options.locked ?? false,
    source: options.source ?? 'manual',
    createdAt: now,
    lastSeenAt: now,
  };
  state.entries.unshift(entry);
  state.stats.termsLearned++;
  state.stats.lastLearnedAt = now;
  return entry;
}

/** What was added while the dictionary could not be read may have been in it already. Gives how many were there twice. */
export function joinTwins(state: LexiconState): number {
  const older = new Map<string, LexiconEntry>();
  for (const entry of state.entries.toReversed()) {
    const known = older.get(entry.canonical);
    if (!known) {
      older.set(entry.canonical, entry);
      continue;
    }
    strengthen(known, known.canonical, entry);
    known.variants = [...new Set([...known.variants, ...entry.variants])];
    for (const rule of state.rules) if (rule.entryId === entry.id) rule.entryId = known.id;
  }
  const twins = state.entries.length - older.size;
  if (twins > 0) state.entries = state.entries.filter((entry) => older.get(entry.canonical) === entry);
  return twins;
}

/** With every rule that names it. */
export function removeEntry(state: LexiconState, id: string): void {
  state.entries = state.entries.filter((entry) => entry.id !== id);
  state.rules = state.rules.filter(({ entryId }) => entryId !== id);
}

/** The heard forms that the user typed in, and has not taken back since. */
export function typedForms({ variants, typedVariants = [] }: LexiconEntry): string[] {
  return variants.filter((variant) => typedVariants.includes(variant));
}

/** The entry stays in the list, pinned or not, but replaces other words only where the user typed which. */
export function disarm(entry: LexiconEntry): void {
  entry.variants = typedForms(entry);
  if (entry.variants.length === 0) entry.autoFix = false;
}

export function allowVariant(entry: LexiconEntry, variant: string): void {
  if (!entry.variants.includes(variant)) entry.variants.push(variant);
  entry.blocked = entry.blocked.filter((form) => form !== variant);
}

export function blockVariant(entry: LexiconEntry, variant: string): void {
  entry.variants = entry.variants.filter((form) => form !== variant);
  if (!entry.blocked.includes(variant)) entry.blocked.push(variant);
}
