// Turns what the user chose before into a small advantage for a sound, and a sentence that says why.
import { clamp, roundTo, sum } from '../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import type { Features } from '../analysis/features.ts';
import { deviation, mean } from '../../../../shared/audio/statistics.ts';
import {
  cleanWords,
  FEATURE_KEYS,
  type FeatureKey,
  type Measured,
  type TasteEvent,
  tasteEvents,
} from './events.ts';

interface TasteResult {
  /** From -1 to 1. */
  boost: number;
  why: string | null;
}

export type Taste = (
  entryId: string,
  context: string,
  features: Features | null,
  words: readonly string[],
) => TasteResult;

const NO_OPINION: TasteResult = { boost: 0, why: null };
/** Fewer uses say nothing of what is liked. */
const LEAST_USES = 3;
const SILENT_LUFS = -69;

const CONTEXT_WORDS = new Map([
  ['cut', 'cuts'],
  ['transition', 'transitions'],
  ['text-in', 'text coming in'],
  ['text-out', 'text going out'],
  ['reveal', 'reveals'],
  ['emphasis', 'emphasis'],
  ['impact', 'impacts'],
  ['whoosh-by', 'whooshes'],
  ['riser', 'risers'],
  ['ui', 'screen sounds'],
  ['footstep', 'footsteps'],
  ['door', 'doors'],
  ['ambience', 'backgrounds'],
  ['button', 'buttons'],
  ['drop-out', 'drop-outs'],
  ['logo', 'logos'],
  ['end', 'endings'],
  ['music', 'music'],
]);

/** Each measurement on a scale on which equal steps sound alike, and the least spread that counts there. */
const SCALES: Readonly<Record<FeatureKey, { scale: (value: number) => number | null; leastSpread: number }>> =
  {
    centroidHz: { scale: (value) => (value > 0 ? Math.log2(value) : null), leastSpread: 0.35 },
    attackMs: { scale: (value) => Math.log2(1 + Math.max(0, value)), leastSpread: 0.6 },
    tailMs: { scale: (value) => Math.log2(1 + Math.max(0, value)), leastSpread: 0.6 },
    bpm: { scale: (value) => (value > 0 ? Math.log2(value) : null), leastSpread: 0.12 },
    lufs: { scale: (value) => (value > SILENT_LUFS ? value / 6 : null), leastSpread: 0.5 },
    durationSec: { scale: (value) => Math.log2(0.05 + Math.max(0, value)), leastSpread: 0.5 },
  };

function scaled(measured: Measured, key: FeatureKey): number | null {
  const value = measured[key];
  return isFiniteNumber(value) ? SCALES[key].scale(value) : null;
}

/** What is usual among the sounds that were used for one purpose. */
interface Profile {
  uses: number;
  usual: { key: FeatureKey; average: number; spread: number }[];
  words: ReadonlyMap<string, number>;
  /** The choices of each sound, for any purpose. */
  choices: ReadonlyMap<string, readonly TasteEvent[]>;
}

function profileOf(events: readonly TasteEvent[], context: string): Profile {
  const used = events.filter((event) => event.context === context && event.verdict === 'use');
  const usual = FEATURE_KEYS.flatMap((key) => {
    const values = used.map(({ f = {} }) => scaled(f, key)).filter((value) => value !== null);
    if (values.length < LEAST_USES) return [];
    return [{ key, average: mean(values), spread: Math.max(SCALES[key].leastSpread, deviation(values)) }];
  });
  const words = new Map<string, number>();
  for (const word of used.flatMap((event) => event.words ?? [])) words.set(word, (words.get(word) ?? 0) + 1);
  return { uses: used.length, usual, words, choices: Map.groupBy(events, ({ entryId }) => entryId) };
}

/** A search asks for thousands of sounds, so each profile is made once for as long as the list stays the same. */
const profiles = new WeakMap<readonly TasteEvent[], Map<string, Profile>>();

function cachedProfile(events: readonly TasteEvent[], context: string): Profile {
  const known = profiles.get(events) ?? new Map<string, Profile>();
  profiles.set(events, known);
  const profile = known.get(context) ?? profileOf(events, context);
  known.set(context, profile);
  return profile;
}

interface Counts {
  used: number;
  skipped: number;
  played: number;
  usedElsewhere: number;
}

function countChoices(choices: readonly TasteEvent[], context: string): Counts {
  const count = (verdict: TasteEvent['verdict'], isHere: boolean) =>
    choices.filter((event) => event.verdict === verdict && (event.context === context) === isHere).length;
  return {
    used: count('use', true),
    skipped: count('skip', true),
    played: count('play', true),
    usedElsewhere: count('use', false),
  };
}

function directPart({ used, skipped, played, usedElsewhere }: Counts): number {
  const liked =
    Math.min(0.5, 0.25 * used) + Math.min(0.05, 0.02 * played) + Math.min(0.1, 0.05 * usedElsewhere);
  const disliked = skipped >= 2 ? Math.min(0.6, 0.2 * (skipped - 1) + 0.1) : 0;
  return used > 0 && skipped > 0 ? Math.max(0.1, liked - disliked) : liked - disliked;
}

/** How close the sound measures to those that were used. */
function closenessTo(
  { uses, usual }: Profile,
  features: Features | null,
): { closeness: number; part: number } {
  if (!features || uses < LEAST_USES) return { closeness: 0, part: 0 };
  const distances = usual.flatMap(({ key, average, spread }) => {
    const own = scaled(features, key);
    return own === null ? [] : [Math.min(4, Math.abs(own - average) / spread)];
  });
  if (distances.length === 0) return { closeness: 0, part: 0 };
  const distance = mean(distances);
  const closeness = clamp(1 - distance / 2, 0, 1);
  return { closeness, part: 0.2 * closeness - (distance > 3 ? 0.05 : 0) };
}

function wordPart({ uses, words: known }: Profile, words: readonly string[]): number {
  const own = cleanWords(words);
  if (own.length === 0 || uses === 0) return 0;
  const shared = sum(own.map((word) => Math.min(1, (known.get(word) ?? 0) / 2)));
  return Math.min(0.15, (0.15 * shared) / Math.max(2, Math.min(own.length, 6)));
}

function labelOf(context: string): string {
  if (context === 'search') return 'in your searches';
  return `for ${CONTEXT_WORDS.get(context) ?? context.replaceAll('-', ' ')}`;
}

export const tasteBoost: Taste = (entryId, givenContext, features, words) => {
  const events = tasteEvents();
  if (events.length === 0) return NO_OPINION;
  const context = givenContext.toLowerCase();
  const profile = cachedProfile(events, context);
  const counts = countChoices(profile.choices.get(entryId) ?? [], context);
  const { used, skipped, usedElsewhere } = counts;
  const { closeness, part: profilePart } = closenessTo(profile, features);
  const byWords = wordPart(profile, words);
  const label = labelOf(context);
  const reasons: readonly (readonly [applies: boolean, why: string])[] = [
    [used > 1, `you've used this ${used} times ${label}`],
    [used === 1, `you used this before ${label}`],
    [skipped >= 2, `you skipped this ${skipped} times ${label}`],
    [closeness >= 0.5 && profilePart >= 0.08, `close to what you picked before ${label}`],
    [byWords >= 0.05, `like the sounds you picked before ${label}`],
    [usedElsewhere > 0, "you've used this before"],
  ];
  return {
    boost: clamp(roundTo(directPart(counts) + profilePart + byWords, 3), -1, 1),
    why: reasons.find(([applies]) => applies)?.[1] ?? null,
  };
};
