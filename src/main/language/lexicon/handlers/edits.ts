// The changes that the user makes to the dictionary by hand. An id that does not exist changes nothing.
import { sum } from '../../../../shared/basics/numbers.ts';
import {
  asString,
  asStrings,
  asTrimmed,
  isOneOf,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import {
  LEXICON_KINDS,
  type LearnedSummary,
  type LexiconRule,
  type LexiconState,
} from '../../../../shared/data/lexicon.ts';
import { normalizePhrase, normalizeToken } from '../../text/words/normalize.ts';
import { learnTypedFix } from '../learn/from-edit.ts';
import {
  allowVariant,
  blockVariant,
  CORRECTED_BY_USER,
  entryById,
  TYPED_BY_USER,
  typedForms,
  upsertEntry,
  vouchedByUser,
} from '../records/entries.ts';
import type { LexiconOptions } from '../records/options.ts';
import { syncProfileEntries } from '../records/seed.ts';

const PROFILE_TEXTS = ['fullName', 'company'] as const;
const PROFILE_LISTS = ['nicknames', 'domains', 'emails', 'handles', 'people', 'projects'] as const;

/** A blank spelling is ignored: it would delete the entry's heard forms from every dictation. */
export function updateEntry(state: LexiconState, id: string, patch: UnknownRecord): void {
  const entry = entryById(state, id);
  if (!entry) return;
  const canonical = asTrimmed(patch.canonical);
  if (canonical) {
    // A rule holds its own copy of the spelling, and would go on writing the old one.
    for (const rule of state.rules) {
      if (rule.entryId === id && rule.to === entry.canonical) rule.to = canonical;
    }
    entry.canonical = canonical;
    entry.source = 'manual';
  }
  if (isOneOf(patch.kind, LEXICON_KINDS)) entry.kind = patch.kind;
  if (typeof patch.autoFix === 'boolean') entry.autoFix = patch.autoFix;
  if (typeof patch.locked === 'boolean') entry.locked = patch.locked;
}

/** Whoever types a misspelling wants it put right: the term no longer only watches, and other rules on it go. */
export function addHeardForm(state: LexiconState, id: string, text: string): void {
  const entry = entryById(state, id);
  const variant = text.trim().toLowerCase();
  if (!entry || !variant) return;
  allowVariant(entry, variant);
  entry.typedVariants = [...new Set(entry.typedVariants).add(variant)];
  entry.autoFix = true;
  const phrase = normalizePhrase(variant);
  const others = state.rules.filter(
    ({ from, to, entryId }) => from === phrase && to !== entry.canonical && entryId !== id,
  );
  for (const rule of others) deleteRule(state, rule.id);
}

/** What the user says is heard, and is meant. Both are typed in. */
export function teachFix(state: LexiconState, heard: string, meant: string, options: LexiconOptions): void {
  for (const { entryId, from } of learnTypedFix(state, heard, meant, options).lessons)
    addHeardForm(state, entryId, from);
}

export function blockHeardForm(state: LexiconState, id: string, text: string): void {
  const entry = entryById(state, id);
  const variant = text.trim().toLowerCase();
  if (!entry || !variant) return;
  blockVariant(entry, variant);
  state.rules = state.rules.filter(
    ({ entryId, from }) => entryId !== id || from !== normalizePhrase(variant),
  );
}

function reject(state: LexiconState, key: string): void {
  if (key && !state.rejected.includes(key)) state.rejected.push(key);
}

/** Its heard form is remembered, so that the rule is neither learned nor seeded again. */
export function deleteRule(state: LexiconState, id: string): void {
  const rule = state.rules.find((known) => known.id === id);
  if (!rule) return;
  const entry = entryById(state, rule.entryId);
  if (entry) blockVariant(entry, rule.from);
  else if (rule.source === 'manual') reject(state, rule.from);
  state.rules = state.rules.filter((other) => other !== rule);
}

export function confirmRule(state: LexiconState, id: string, confirmed: boolean): void {
  const rule = state.rules.find((known) => known.id === id);
  if (!rule) return;
  rule.confirmed = confirmed;
  if (!confirmed || rule.source !== 'learned') return;
  // It is the user's rule now, and its term too. A guess with a single sighting would never fire, and be forgotten.
  rule.source = 'edit';
  const entry = entryById(state, rule.entryId);
  if (entry && !vouchedByUser(entry)) Object.assign(entry, CORRECTED_BY_USER);
}

export function decideCandidate(state: LexiconState, id: string, decision: 'approve' | 'reject'): void {
  const candidate = state.candidates.find((known) => known.id === id);
  if (!candidate) return;
  if (decision === 'approve') upsertEntry(state, candidate.text, { ...TYPED_BY_USER, kind: candidate.kind });
  else reject(state, normalizeToken(candidate.text));
  state.candidates = state.candidates.filter((other) => other !== candidate);
}

export function updateProfile(state: LexiconState, patch: UnknownRecord): void {
  for (const key of PROFILE_TEXTS) state.profile[key] = asString(patch[key], state.profile[key]);
  for (const key of PROFILE_LISTS) {
    if (Array.isArray(patch[key])) state.profile[key] = asStrings(patch[key]);
  }
  syncProfileEntries(state);
}

function isGuess({ source, confirmed }: LexiconRule): boolean {
  return source === 'learned' && !confirmed;
}

export function learnedSummary(state: LexiconState): LearnedSummary {
  const entries = state.entries
    .filter((entry) => !vouchedByUser(entry))
    .map(({ id, canonical, source, hits, variants, lastSeenAt }) => ({
      id,
      canonical,
      source,
      hits,
      variants: variants.length,
      lastSeenAt,
    }));
  return {
    entries,
    rules: state.rules.filter(isGuess).map(({ id, from, to, hits }) => ({ id, from, to, hits })),
    variantCount: sum(entries.map(({ variants }) => variants)),
  };
}

/** How many entries and rules went. Every variant that the user did not type goes too. */
export function forgetLearned(state: LexiconState): { entries: number; rules: number } {
  const { entries, rules } = state;
  const removed = new Set<string | undefined>(
    entries.filter((entry) => !vouchedByUser(entry)).map(({ id }) => id),
  );
  state.entries = entries.filter(vouchedByUser);
  for (const entry of state.entries) entry.variants = typedForms(entry);
  state.rules = rules.filter((rule) => !isGuess(rule) && !removed.has(rule.entryId));
  state.candidates = [];
  return { entries: entries.length - state.entries.length, rules: rules.length - state.rules.length };
}
