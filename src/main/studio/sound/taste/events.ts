// What the user did with sounds: which they used, skipped or played, and for what.
import {
  isFiniteNumber,
  isOneOf,
  isRecord,
  asList,
  asRecord,
  asStrings,
} from '../../../../shared/basics/records.ts';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import type { Features } from '../analysis/features.ts';

const MAX_EVENTS = 2000;
const MOST_WORDS = 24;
const VERDICTS = ['use', 'skip', 'play'] as const;

/** What of a sound's measurements is remembered. */
export const FEATURE_KEYS = ['centroidHz', 'attackMs', 'tailMs', 'bpm', 'lufs', 'durationSec'] as const;
export type FeatureKey = (typeof FEATURE_KEYS)[number];

export type Verdict = (typeof VERDICTS)[number];
export type Measured = Partial<Record<FeatureKey, number>>;

export interface TasteEvent {
  t: number;
  entryId: string;
  /** The kind of moment, "music" or "search". */
  context: string;
  verdict: Verdict;
  words?: readonly string[];
  f?: Measured;
}

function measuredOf(value: unknown): Measured {
  const given = asRecord(value);
  const kept = FEATURE_KEYS.flatMap((key) => {
    const measured = given[key];
    return isFiniteNumber(measured) ? [[key, roundTo(measured, 2)]] : [];
  });
  return Object.fromEntries(kept);
}

export function cleanWords(words: readonly string[]): string[] {
  const cleaned = words.map((word) => word.trim().toLowerCase());
  return [...new Set(cleaned.filter(({ length }) => length >= 2 && length <= 40))].slice(0, MOST_WORDS);
}

function readEvent(value: unknown): TasteEvent[] {
  if (!isRecord(value)) return [];
  const { t, entryId, context, verdict, words, f } = value;
  if (typeof entryId !== 'string' || typeof context !== 'string' || !isOneOf(verdict, VERDICTS)) return [];
  return [
    { t: isFiniteNumber(t) ? t : 0, entryId, context, verdict, words: asStrings(words), f: measuredOf(f) },
  ];
}

const state = new KeptState('sound/taste.json', (stored) => ({
  v: 1,
  events: asList(asRecord(stored).events).flatMap(readEvent),
}));

/** The same list until a choice is added. */
export const tasteEvents = (): readonly TasteEvent[] => state.current.events;

export interface Choice {
  entryId: string;
  context: string;
  verdict: Verdict;
  words?: readonly string[];
  features?: Features | null;
}

export function recordChoice({ entryId, context, verdict, words = [], features }: Choice): void {
  if (!entryId || isIncognito()) return;
  const kept = cleanWords(words);
  const f = measuredOf(features);
  const event: TasteEvent = {
    t: Date.now(),
    entryId,
    context: context.toLowerCase(),
    verdict,
    ...(kept.length > 0 && { words: kept }),
    ...(Object.keys(f).length > 0 && { f }),
  };
  state.note(({ events }) => ({ v: 1, events: [...events, event].slice(-MAX_EVENTS) }));
}
