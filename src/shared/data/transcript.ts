// One finished dictation, as the history keeps it.

export type AppContext = 'personal' | 'work' | 'email' | 'other';
export type StyleTone = 'formal' | 'casual' | 'very_casual' | 'excited';

/** "kept" is saved for later and not yet transcribed; "recovered" was transcribed later. */
type TranscriptTag = 'command-mode' | 'command-failed' | 'kept' | 'recovered' | 'given-up' | 'noted';

/** A replacement that the personal dictionary made. */
export interface TranscriptFix {
  from: string;
  to: string;
  reason: string;
  confidence: number;
}

export interface TranscriptEntry {
  id: string;
  /** ISO 8601, UTC. */
  timestamp: string;
  /** The words before the clean-up. */
  rawText: string;
  /** The delivered text. */
  correctedText: string;
  /** As it was delivered. A correction leaves it, since nobody said what they typed. */
  wordCount: number;
  /** 0 when the recording was too short to tell. */
  wpm: number;
  /** Empty for kept and recovered dictations, as `styleUsed` is. */
  appContext: AppContext | '';
  styleUsed: StyleTone | '';
  formatMode: string;
  intent: string;
  intentReason?: string;
  /** The kind of field that had the focus. */
  surface?: string;
  fixes?: TranscriptFix[];
  /** The voice action that was run for this dictation. */
  action?: { kind: string; label: string; ok: boolean };
  tag?: TranscriptTag;
  /** It was kept while there was nothing that could transcribe it. */
  needsRecogniser?: boolean;
  /** Its words reached no field: they were copied, or stand here alone. */
  untyped?: boolean;
}

/** What remains of the transcripts that have left the history. */
export interface RetiredTotals {
  words: number;
  count: number;
  wpmSum: number;
  wpmCount: number;
  /** Local days, "YYYY-MM-DD". */
  days: string[];
}

export interface DictationStats {
  totalWords: number;
  totalTranscripts: number;
  averageWpm: number;
  dayStreak: number;
  transcriptsToday: TranscriptEntry[];
}

/** A speed measured over fewer words is mostly noise. */
export const WPM_MIN_WORDS = 8;

export function countsTowardWpm(entry: Pick<TranscriptEntry, 'wpm' | 'wordCount'>): boolean {
  return entry.wpm > 0 && entry.wordCount >= WPM_MIN_WORDS;
}
