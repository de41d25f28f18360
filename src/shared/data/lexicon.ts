// The records of the personal dictionary. Lists are newest first; times are ISO 8601.
import type { TranscriptFix } from './transcript.ts';

export const LEXICON_KINDS = ['email', 'handle', 'domain', 'brand', 'name', 'term', 'product'] as const;

export type LexiconKind = (typeof LEXICON_KINDS)[number];

/** "edit" comes from a correction that the user typed; "learned" was mined from dictated text, or demoted. */
export type LexiconSource = 'manual' | 'profile' | 'edit' | 'learned';

export interface LexiconEntry {
  id: string;
  /** The spelling to write. */
  canonical: string;
  kind: LexiconKind;
  /** Heard forms that are rewritten to it. */
  variants: string[];
  /** The heard forms that the user typed in, which no pruning judges. */
  typedVariants?: string[];
  /** Heard forms that must never become it. */
  blocked: string[];
  hits: number;
  fixes: number;
  autoFix: boolean;
  locked: boolean;
  source: LexiconSource;
  createdAt: string;
  lastSeenAt: string;
}

export interface LexiconRule {
  id: string;
  /** The heard phrase, normalised; unique among the rules. */
  from: string;
  to: string;
  entryId?: string;
  hits: number;
  applied: number;
  /** Only confirmed rules rewrite text. */
  confirmed: boolean;
  source: Exclude<LexiconSource, 'profile'>;
  createdAt: string;
  lastSeenAt: string;
}

export interface LexiconCandidate {
  id: string;
  text: string;
  kind: LexiconKind;
  hits: number;
  firstSeenAt: string;
  lastSeenAt: string;
}

export interface LexiconProfile {
  fullName: string;
  nicknames: string[];
  company: string;
  domains: string[];
  emails: string[];
  handles: string[];
  people: string[];
  projects: string[];
}

export interface LexiconStats {
  fixesApplied: number;
  termsLearned: number;
  rulesConfirmed: number;
  lastLearnedAt?: string;
}

export interface LexiconState {
  entries: LexiconEntry[];
  rules: LexiconRule[];
  candidates: LexiconCandidate[];
  /** Candidates that the user turned down. */
  rejected: string[];
  profile: LexiconProfile;
  stats: LexiconStats;
}

/** What the dictionary page may change of an entry. */
export type LexiconEntryPatch = Partial<Pick<LexiconEntry, 'canonical' | 'kind' | 'autoFix' | 'locked'>>;

/** A sound-alike that was noticed, but is not yet trusted to rewrite text. */
export interface LexiconObservation {
  heard: string;
  suggestion: string;
  hits: number;
}

export interface LexiconResult {
  text: string;
  fixes: TranscriptFix[];
  observations: LexiconObservation[];
}

/** What the dictionary holds without the user's word for it. `variants` is a count. */
export interface LearnedSummary {
  entries: (Pick<LexiconEntry, 'id' | 'canonical' | 'source' | 'hits' | 'lastSeenAt'> & {
    variants: number;
  })[];
  rules: Pick<LexiconRule, 'id' | 'from' | 'to' | 'hits'>[];
  variantCount: number;
}

export interface LearnedFromEdit {
  snapshot: LexiconState;
  /** One "heard -> meant" for each rule. */
  learned: string[];
}

/** Addresses are written exactly as stored, and are spoken in several words. */
export function isAddressKind(kind: LexiconKind): boolean {
  return kind === 'domain' || kind === 'email' || kind === 'handle';
}

/**
 * Typed in, spelled out, made to a dictation, or a guess that the user confirmed. A model's review of a term gives rules
 * as well, which name none.
 */
export function isOwnCorrection({ source, entryId }: LexiconRule): boolean {
  return source === 'edit' && entryId !== undefined;
}

/** The spellings that rules write by themselves. */
export function ruledSpellings(rules: readonly LexiconRule[]): ReadonlySet<string> {
  return new Set(rules.filter(({ confirmed }) => confirmed).map(({ to }) => to));
}

function emptyProfile(): LexiconProfile {
  return {
    fullName: '',
    nicknames: [],
    company: '',
    domains: [],
    emails: [],
    handles: [],
    people: [],
    projects: [],
  };
}

export function emptyState(): LexiconState {
  const stats = { fixesApplied: 0, termsLearned: 0, rulesConfirmed: 0 };
  return { entries: [], rules: [], candidates: [], rejected: [], profile: emptyProfile(), stats };
}
