// The personal dictionary's place in the data file, and the order in which it is tidied as it is read.
import { Slot } from '../../../../shared/basics/slot.ts';
import type { DictionaryEntry } from '../../../../shared/data/app-data.ts';
import type {
  LexiconCandidate,
  LexiconEntry,
  LexiconRule,
  LexiconState,
} from '../../../../shared/data/lexicon.ts';
import { learningThresholdOf } from '../../../../shared/settings/settings.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { logger } from '../../log/logger.ts';
import { dataStandsIn, readData, writeData } from './data-file.ts';
import { getSettings } from '../settings.ts';
import { dateIsSure } from '../sure-date.ts';

const log = logger('lexicon');

const TERMS_SHOWN = 12;
const CANDIDATES_SHOWN = 5;
const RULES_SHOWN = 3;

/** Each changes the state in place and returns what it added, demoted or removed. */
export interface LexiconPasses {
  joinTwins(state: LexiconState): number;
  seedLockedBrands(state: LexiconState): number;
  seedTermLibrary(state: LexiconState): { rules: number };
  demoteDictationLearned(state: LexiconState, transcriptTimes: string[]): string[];
  pruneInferredRules(state: LexiconState, threshold: number): LexiconRule[];
  pruneOrdinaryVariants(state: LexiconState): { from: string; to: string }[];
  pruneStaleCandidates(state: LexiconState): LexiconCandidate[];
  syncProfileEntries(state: LexiconState): void;
}

/** The dictionary feature, which has the word knowledge that these passes need. */
export const lexiconPasses = new Slot<LexiconPasses>('lexiconPasses');

/** The state shares its lists with the data record, so what a pass adds in place is saved with the next write. */
export function readLexicon(): LexiconState {
  const { lexicon, rules, candidates, rejected, profile, learning, purgedLearnedAt, transcripts } =
    readData();
  const state = { entries: lexicon, rules, candidates, rejected, profile, stats: learning };
  const passes = lexiconPasses.current;
  // What would be added now is in the file already, under ids of its own.
  if (dataStandsIn()) return state;

  if (passes?.joinTwins(state)) writeLexicon(state);
  const brands = passes?.seedLockedBrands(state);
  if (brands) log.info(`seeded ${brands} locked brand name(s)`);
  if (!purgedLearnedAt) purgeLearned(state);
  if (!passes) return state;

  seedAndDemote(
    state,
    passes,
    transcripts.map(({ timestamp }) => timestamp),
  );
  prune(state, passes);
  passes.syncProfileEntries(state);
  return state;
}

export function writeLexicon({ entries, rules, candidates, rejected, profile, stats }: LexiconState): void {
  const dictionary = entries.map(dictionaryRow);
  writeData(
    Object.assign(readData(), {
      lexicon: entries,
      rules,
      candidates,
      rejected,
      profile,
      learning: stats,
      dictionary,
    }),
  );
}

export function dictionaryRow({ id, canonical, source, locked, createdAt }: LexiconEntry): DictionaryEntry {
  const typed = source === 'manual' || source === 'profile';
  return { id, term: canonical, source: typed ? 'manual' : 'ai_learned', favorite: locked, createdAt };
}

/** Early releases learned far too eagerly. Once, everything that the user did not type is forgotten. */
function purgeLearned(state: LexiconState): void {
  const { entries, rules, candidates } = state;
  state.entries = entries.filter(
    (entry) => entry.locked || ['manual', 'profile', 'edit'].includes(entry.source),
  );
  const kept = new Set(state.entries.map(({ id }) => id));
  state.rules = rules.filter(
    ({ source, confirmed, entryId }) => source === 'edit' && confirmed && (!entryId || kept.has(entryId)),
  );
  state.candidates = [];
  for (const entry of state.entries) entry.variants = [];

  writeData(Object.assign(readData(), { purgedLearnedAt: new Date().toISOString() }));
  log.info(
    `one-time purge — dropped ${entries.length - state.entries.length} of ${entries.length} learned term(s), ` +
      `${rules.length - state.rules.length} of ${rules.length} rule(s) and ${candidates.length} candidate(s). ` +
      `Kept ${state.entries.length}. The English dictionary does the rest.`,
  );
  writeLexicon(state);
}

function seedAndDemote(state: LexiconState, passes: LexiconPasses, transcriptTimes: string[]): void {
  const { rules } = passes.seedTermLibrary(state);
  const dictated = passes.demoteDictationLearned(state, transcriptTimes);
  if (dictated.length > 0) {
    log.info(
      `${dictated.length} word(s) were written down during a dictation, not typed by anybody, and no longer steer the recogniser — ${quotedList(dictated.slice(0, TERMS_SHOWN))}`,
    );
  }
  if (rules > 0) log.info(`seeded ${rules} library mis-hearing(s)`);
  if (dictated.length + rules > 0) writeLexicon(state);
}

function prune(state: LexiconState, passes: LexiconPasses): void {
  const rules = passes.pruneInferredRules(state, learningThresholdOf(getSettings()));
  const variants = passes.pruneOrdinaryVariants(state);
  const candidates = dateIsSure() ? passes.pruneStaleCandidates(state).map(({ text }) => text) : [];
  if (rules.length + variants.length + candidates.length === 0) return;

  if (candidates.length > 0) {
    log.info(
      `forgot ${candidates.length} candidate(s) that were never going to be terms — ${quotedList(candidates.slice(0, CANDIDATES_SHOWN))}`,
    );
  }
  const worst = rules
    .toSorted((first, second) => second.applied - first.applied)
    .slice(0, RULES_SHOWN)
    .map(({ from, to, applied }) => `"${from}" -> "${to}" (${applied}x)`);
  const dropped = `dropped ${rules.length} inferred rule(s) and ${variants.length} everyday-word variant(s) that should never have been learned`;
  log.info(worst.length > 0 ? `${dropped} — worst: ${worst.join(', ')}` : dropped);
  writeLexicon(state);
}
