// The dictionary arranged for looking heard phrases up, kept between calls for as long as it is still true.
import { lazy } from '../../../../shared/basics/lazy.ts';
import {
  isAddressKind,
  type LexiconEntry,
  type LexiconRule,
  type LexiconState,
} from '../../../../shared/data/lexicon.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { normalizePhrase } from '../../text/words/normalize.ts';
import { soundKey } from '../../text/words/phonetics.ts';
import { formsOf, isHandle, vouchedByUser } from '../records/entries.ts';
import { ruleMayFire } from '../records/rules.ts';

const MAX_PHRASE_WORDS = 4;
/** What is longer than that was typed in by the user. */
const MAX_TYPED_WORDS = 12;

export interface LookupIndex {
  rules: Map<string, LexiconRule>;
  canonical: Map<string, LexiconEntry>;
  variants: Map<string, LexiconEntry>;
  /** The Arabic spellings in their search form, in which «ساره» is «سارة». */
  arabic: Map<string, LexiconEntry>;
  /** Built on first use: only guessing needs it. */
  sounds(): Map<string, LexiconEntry[]>;
  /** The longest heard phrase worth trying. */
  maxWords: number;
}

/** The older entry wins a shared key, but a handle never takes one from a name: "Nadia" is not "@nadia". */
function enterSpelling(canonical: LookupIndex['canonical'], key: string, entry: LexiconEntry): void {
  const holder = isHandle(entry.canonical) ? canonical.get(key) : undefined;
  if (!holder || isHandle(holder.canonical)) canonical.set(key, entry);
}

function buildIndexes(state: LexiconState): LookupIndex {
  const index: LookupIndex = {
    rules: new Map(),
    canonical: new Map(),
    variants: new Map(),
    arabic: new Map(),
    sounds: lazy(() => Map.groupBy(state.entries, (entry) => soundKey(entry.canonical))),
    // "Git hub" is "GitHub".
    maxWords: 2,
  };
  const makeRoomFor = (phrase: string, most = MAX_TYPED_WORDS) => {
    if (phrase.includes(' '))
      index.maxWords = Math.max(index.maxWords, Math.min(phrase.split(' ').length, most));
  };

  for (const rule of state.rules) {
    if (!rule.confirmed || !ruleMayFire(rule, state)) continue;
    index.rules.set(rule.from, rule).set(rule.from.replaceAll(' ', ''), rule);
    makeRoomFor(rule.from);
  }
  for (const entry of state.entries) {
    const { token, phrase } = formsOf(entry);
    enterSpelling(index.canonical, token, entry);
    if (phrase !== token) enterSpelling(index.canonical, phrase, entry);
    if (hasArabic(phrase)) index.arabic.set(searchForm(entry.canonical), entry);
    makeRoomFor(phrase, MAX_PHRASE_WORDS);
    if (isAddressKind(entry.kind)) index.maxWords = Math.max(index.maxWords, MAX_PHRASE_WORDS);
    // A variant that the user typed is only lower-cased, and heard text is looked up in normal form.
    for (const variant of entry.variants.map(normalizePhrase)) {
      if (!index.variants.has(variant)) index.variants.set(variant, entry);
      makeRoomFor(variant);
    }
  }
  return index;
}

/** Every value that `buildIndexes` and `ruleMayFire` read. Records are changed in place, so identity alone says nothing. */
function visitInputs(state: LexiconState, visit: (value: unknown) => void): void {
  for (const entry of state.entries) {
    visit(entry);
    visit(entry.canonical);
    visit(entry.kind);
    visit(entry.autoFix || vouchedByUser(entry));
    for (const variant of entry.variants) visit(variant);
  }
  for (const rule of state.rules) {
    visit(rule);
    visit(rule.from);
    visit(rule.to);
    visit(rule.confirmed);
    visit(rule.source);
    visit(rule.entryId);
    visit(rule.hits);
  }
}

function stillHolds(state: LexiconState, inputs: readonly unknown[]): boolean {
  let at = 0;
  let same = true;
  visitInputs(state, (value) => {
    if (inputs[at++] !== value) same = false;
  });
  return same && at === inputs.length;
}

const built = new WeakMap<LexiconState, { inputs: unknown[]; index: LookupIndex }>();

/** Comparing the inputs costs a small part of a rebuild, and no caller has to report its changes. */
export function indexOf(state: LexiconState): LookupIndex {
  const known = built.get(state);
  if (known && stillHolds(state, known.inputs)) return known.index;
  const inputs: unknown[] = [];
  visitInputs(state, (value) => inputs.push(value));
  const index = buildIndexes(state);
  built.set(state, { inputs, index });
  return index;
}
