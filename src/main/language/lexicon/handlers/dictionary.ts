// The pages' calls on the dictionary. "lexicon:" answers the whole state, "dictionary:" the plain word list.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import {
  asRecord,
  asString,
  oneOf,
  requireBoolean,
  requireString,
} from '../../../../shared/basics/records.ts';
import type { DictionaryEntry } from '../../../../shared/data/app-data.ts';
import {
  LEXICON_KINDS,
  type LexiconEntry,
  type LexiconKind,
  type LexiconState,
} from '../../../../shared/data/lexicon.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { logger } from '../../../core/log/logger.ts';
import { holdWayBack } from '../../../core/store/deletions.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { dictionaryRow } from '../../../core/store/data/lexicon.ts';
import { isOrdinaryArabic } from '../../text/words/arabic-words.ts';
import { isFrequentWord } from '../../text/words/frequency.ts';
import { normalizePhrase } from '../../text/words/normalize.ts';
import { soundsSimilar } from '../../text/words/similar-sound.ts';
import { applyLexicon } from '../apply/apply-lexicon.ts';
import { announceLexicon, lexicon, lexiconOptions, saveLexicon, snapshot } from '../loaded.ts';
import { entryById, findEntry, removeEntry, TYPED_BY_USER, upsertEntry } from '../records/entries.ts';
import { refuseSeeds } from '../records/seed.ts';
import { reviewNewTerm } from '../review/review.ts';
import {
  addHeardForm,
  blockHeardForm,
  confirmRule,
  decideCandidate,
  deleteRule,
  forgetLearned,
  learnedSummary,
  teachFix,
  updateEntry,
  updateProfile,
} from './edits.ts';

const log = logger('lexicon');

function change(edit: (state: LexiconState) => unknown): LexiconState {
  edit(lexicon());
  saveLexicon();
  return snapshot();
}

function wordList({ entries }: LexiconState): DictionaryEntry[] {
  return entries.map(dictionaryRow);
}

/** Pins the word, saves, and has it reviewed in the background. A blank text adds nothing. */
export function addTerm(text: string, kind?: LexiconKind): LexiconState {
  const changed = change((state) => text.trim() && upsertEntry(state, text, { ...TYPED_BY_USER, kind }));
  void reviewNewTerm(text);
  return changed;
}

/** A change that no page asked for, so every page is told. */
function changeUnasked(edit: (state: LexiconState) => unknown): void {
  change(edit);
  announceLexicon();
}

/** The words of the dictionary, in its order. */
export function dictionaryWords(): string[] {
  return lexicon().entries.map(({ canonical }) => canonical);
}

/**
 * Adds the word for the user, to be written wherever `wrong` was, and gives what takes it out again. One that was there gets
 * its earlier state back.
 */
export function addWord(term: string, wrong = ''): Unsubscribe {
  const before = structuredClone(findEntry(lexicon(), term));
  const rules = structuredClone(lexicon().rules);
  addTerm(term);
  changeUnasked((state) => wrong && teachFix(state, wrong, term, lexiconOptions()));
  const added = findEntry(lexicon(), term);
  return () =>
    changeUnasked((state) => {
      const entry = entryById(state, added?.id);
      if (!entry) return;
      const at = state.entries.indexOf(entry);
      removeEntry(state, entry.id);
      if (before) state.entries.splice(at, 0, before);
      const standing = new Set(state.rules.map(({ from }) => from));
      state.rules.push(...rules.filter(({ from }) => !standing.has(from)));
    });
}

/** Removes the entries and the rules on them, and gives what brings them back. */
function removeEntries(removed: readonly LexiconEntry[]): Unsubscribe {
  const ids = new Set(removed.map(({ id }) => id));
  const theirRules = lexicon().rules.filter(({ entryId }) => entryId !== undefined && ids.has(entryId));
  const seedAgain = refuseSeeds(lexicon(), removed, theirRules);
  changeUnasked((state) => ids.forEach((id) => removeEntry(state, id)));
  return () =>
    changeUnasked((state) => {
      seedAgain();
      // Added anew in the meantime, they would stand there twice.
      for (const { canonical } of removed) {
        const again = findEntry(state, canonical);
        if (again) removeEntry(state, again.id);
      }
      const taken = new Set(state.rules.map(({ from }) => from));
      state.entries.unshift(...removed);
      state.rules.unshift(...theirRules.filter(({ from }) => !taken.has(from)));
    });
}

/** Undefined when there is no such word. */
export function removeWord(term: string): Unsubscribe | undefined {
  const spelling = term.trim().toLowerCase();
  const removed = lexicon().entries.filter(({ canonical }) => canonical.trim().toLowerCase() === spelling);
  return removed.length > 0 ? removeEntries(removed) : undefined;
}

function deleteTerm(id: string): LexiconState {
  const entry = entryById(lexicon(), id);
  if (entry) holdWayBack(id, removeEntries([entry]));
  return snapshot();
}

function clearAll(): LexiconState {
  const { entries, rules } = lexicon();
  const cleared = change((state) => {
    Object.assign(state, { entries: [], rules: [], candidates: [], rejected: [] });
    refuseSeeds(state, entries, rules);
  });
  log.info(`cleared ${entries.length} entr(ies) at the user's request`);
  announceLexicon();
  return cleared;
}

function forgetAndLog(state: LexiconState): void {
  const { entries, rules } = forgetLearned(state);
  log.info(`forgot everything learned: ${entries} entries, ${rules} rules, and every auto-collected variant`);
}

function installWordListHandlers(): void {
  handle('dictionary:list', () => wordList(lexicon()));
  handle('dictionary:add', (term) => wordList(addTerm(asString(term))));
  handle('dictionary:edit', (id, canonical) =>
    wordList(
      change((state) =>
        updateEntry(state, id, { canonical: requireString(canonical, 'The word'), locked: true }),
      ),
    ),
  );
  handle('dictionary:delete', (id) => wordList(change((state) => removeEntry(state, asString(id)))));
  handle('dictionary:clear', () => wordList(clearAll()));
}

/** Whether people say it anyway, in English or Arabic: "Darwin" too. */
function isSaidAnyway(heard: string): boolean {
  return splitWords(normalizePhrase(heard)).every(isFrequentWord) || isOrdinaryArabic(heard);
}

/**
 * Tries it on a copy. A number, or what people say anyway, would be the term wherever they say it; and what sounds
 * nothing like the term is no mishearing of it.
 */
function canHear(heard: string, term: string): boolean {
  if (!heard.trim() || !term.trim() || /\p{N}/u.test(heard) || isSaidAnyway(heard)) return false;
  if (!soundsSimilar(heard, term)) return false;
  const trial = structuredClone(lexicon());
  const { id, canonical } = upsertEntry(trial, term, TYPED_BY_USER);
  addHeardForm(trial, id, heard);
  return applyLexicon(heard, trial, lexiconOptions()).text.includes(canonical);
}

export function installDictionaryHandlers(): void {
  installWordListHandlers();
  handle('lexicon:snapshot', snapshot);
  handle('lexicon:add', (text, kind) => addTerm(asString(text), oneOf(kind, LEXICON_KINDS, undefined)));
  handle('lexicon:update', (id, patch) => change((state) => updateEntry(state, id, asRecord(patch))));
  handle('lexicon:delete', (id) => deleteTerm(asString(id)));
  handle('lexicon:learned', () => learnedSummary(lexicon()));
  handle('lexicon:forget-learned', () => change(forgetAndLog));
  handle('lexicon:add-variant', (id, variant) =>
    change((state) => addHeardForm(state, id, asString(variant))),
  );
  handle('lexicon:block-variant', (id, variant) =>
    change((state) => blockHeardForm(state, id, asString(variant))),
  );
  handle('lexicon:teach', (heard, meant) =>
    change((state) => teachFix(state, asString(heard), asString(meant), lexiconOptions())),
  );
  handle('lexicon:rule-delete', (id) => change((state) => deleteRule(state, id)));
  handle('lexicon:rule-confirm', (id, confirmed: unknown) =>
    change((state) => confirmRule(state, id, requireBoolean(confirmed, 'The answer'))),
  );
  handle('lexicon:candidate-approve', (id) => change((state) => decideCandidate(state, id, 'approve')));
  handle('lexicon:candidate-reject', (id) => change((state) => decideCandidate(state, id, 'reject')));
  // Home asks for the name as it opens, which is no reason to read thousands of entries.
  handle('lexicon:get-profile', () => readData().profile);
  handle('lexicon:profile', (patch) => change((state) => updateProfile(state, asRecord(patch))));
  handle('lexicon:can-hear', (heard, term) => canHear(asString(heard), asString(term)));
  handle('lexicon:preview', (text) =>
    applyLexicon(asString(text), structuredClone(lexicon()), lexiconOptions()),
  );
}
