// The content of the data file: what counts as one, its normal form, and what a new one holds.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import type { AppData, VoiceMigration } from '../../../../shared/data/app-data.ts';
import { EXAMPLE_SNIPPET } from '../../../../shared/data/example-snippet.ts';
import type { LexiconProfile, LexiconStats } from '../../../../shared/data/lexicon.ts';
import type { RetiredTotals } from '../../../../shared/data/transcript.ts';

const LISTS = [
  'dictionary',
  'snippets',
  'voiceShortcuts',
  'agentRoutines',
  'transcripts',
  'lexicon',
  'rules',
  'candidates',
  'rejected',
] as const;

/** Anything else would read as empty, and then push the good backup out. */
export function isDataRecord(value: unknown): value is UnknownRecord {
  return isRecord(value) && LISTS.every((list) => value[list] == null || Array.isArray(value[list]));
}

/** Rows are taken as this program wrote them; only what is no record at all is left out. */
function rowsOf<Row>(value: unknown): Row[] {
  return asList(value).filter((row): row is Row => isRecord(row));
}

function timeOf(value: unknown): string | undefined {
  return asString(value) || undefined;
}

function profileOf(stored: UnknownRecord): LexiconProfile {
  return {
    fullName: asString(stored.fullName),
    nicknames: asStrings(stored.nicknames),
    company: asString(stored.company),
    domains: asStrings(stored.domains),
    emails: asStrings(stored.emails),
    handles: asStrings(stored.handles),
    people: asStrings(stored.people),
    projects: asStrings(stored.projects),
  };
}

function learningOf(stored: UnknownRecord): LexiconStats {
  return {
    fixesApplied: asNumber(stored.fixesApplied),
    termsLearned: asNumber(stored.termsLearned),
    rulesConfirmed: asNumber(stored.rulesConfirmed),
    lastLearnedAt: timeOf(stored.lastLearnedAt),
  };
}

export function retiredTotalsOf(stored: unknown): RetiredTotals {
  const { words, count, wpmSum, wpmCount, days } = asRecord(stored);
  return {
    words: asNumber(words),
    count: asNumber(count),
    wpmSum: asNumber(wpmSum),
    wpmCount: asNumber(wpmCount),
    days: asStrings(days),
  };
}

/** Fields that `AppData` does not name are dropped. */
export function normalForm(stored: UnknownRecord): AppData {
  return {
    dictionary: rowsOf(stored.dictionary),
    snippets: rowsOf(stored.snippets),
    voiceShortcuts: asList(stored.voiceShortcuts),
    agentRoutines: asList(stored.agentRoutines),
    voiceMigration: rowsOf<VoiceMigration>([stored.voiceMigration])[0],
    transcripts: rowsOf(stored.transcripts),
    lexicon: rowsOf(stored.lexicon),
    rules: rowsOf(stored.rules),
    candidates: rowsOf(stored.candidates),
    rejected: asStrings(stored.rejected),
    profile: profileOf(asRecord(stored.profile)),
    learning: learningOf(asRecord(stored.learning)),
    purgedLearnedAt: timeOf(stored.purgedLearnedAt),
    unmutedLegacyAt: timeOf(stored.unmutedLegacyAt),
    aiReviewedAt: timeOf(stored.aiReviewedAt),
    retired: isRecord(stored.retired) ? retiredTotalsOf(stored.retired) : undefined,
  };
}

export function firstRunData(): AppData {
  const createdAt = new Date(performance.timeOrigin).toISOString();
  return {
    ...normalForm({}),
    dictionary: [{ id: 'term-1', term: 'Dorvane', source: 'manual', favorite: false, createdAt }],
    snippets: [{ ...EXAMPLE_SNIPPET, createdAt }],
  };
}
