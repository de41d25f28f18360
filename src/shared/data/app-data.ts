// The user's words and history, as "flow-data.json" holds them. Lists are newest first; times are ISO 8601.
import type { UnknownRecord } from '../basics/records.ts';
import type { LexiconCandidate, LexiconEntry, LexiconProfile, LexiconRule, LexiconStats } from './lexicon.ts';
import type { RetiredTotals, TranscriptEntry } from './transcript.ts';

/** A row of the plain word list, which mirrors the lexicon. */
export interface DictionaryEntry {
  id: string;
  term: string;
  source: 'manual' | 'ai_learned';
  favorite: boolean;
  createdAt: string;
}

export interface Snippet {
  id: string;
  triggerPhrase: string;
  expansionText: string;
  createdAt: string;
}

/** The report of converting voice shortcuts of the older form. */
export interface VoiceMigration {
  at: string;
  commands: number;
  routines: number;
  lines: string[];
  unconverted: UnknownRecord[];
  dismissed?: boolean;
}

export interface AppData {
  dictionary: DictionaryEntry[];
  snippets: Snippet[];
  /** These two may hold records of an older form; voice commands narrow them as they read. */
  voiceShortcuts: unknown[];
  agentRoutines: unknown[];
  voiceMigration?: VoiceMigration;
  transcripts: TranscriptEntry[];
  lexicon: LexiconEntry[];
  rules: LexiconRule[];
  candidates: LexiconCandidate[];
  rejected: string[];
  profile: LexiconProfile;
  learning: LexiconStats;
  /** When the one-time purge of learned terms ran. */
  purgedLearnedAt?: string;
  /** When the mute left behind by an older build was lifted. */
  unmutedLegacyAt?: string;
  /** When the model first reviewed the whole dictionary. */
  aiReviewedAt?: string;
  retired?: RetiredTotals;
}
