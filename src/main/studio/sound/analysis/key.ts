// Finds the musical key by how often each pitch is heard.
import { clamp, roundTo } from '../../../../shared/basics/numbers.ts';
import { NOTE_NAMES, type Mode, type NoteName } from '../theory/notes.ts';
import { mean } from '../../../../shared/audio/statistics.ts';

/** How well each pitch fits a key, from its tonic up by semitones. */
const PROFILES: Readonly<Record<Mode, readonly number[]>> = {
  major: [6.35, 2.23, 3.48, 2.33, 4.38, 4.09, 2.52, 5.19, 2.39, 3.66, 2.29, 2.88],
  minor: [6.33, 2.68, 3.52, 5.38, 2.6, 3.53, 2.54, 4.75, 3.98, 2.69, 3.34, 3.17],
};
const MODES: readonly Mode[] = ['major', 'minor'];
const LEAST_LIKENESS = 0.5;

export interface KeyEstimate {
  key: NoteName | null;
  mode: Mode | null;
  confidence: number;
}

function correlation(first: readonly number[], second: readonly number[]): number {
  const [firstMean, secondMean] = [mean(first), mean(second)];
  let [products, firstSquares, secondSquares] = [0, 0, 0];
  for (const [index, value] of first.entries()) {
    const one = value - firstMean;
    const other = (second[index] ?? 0) - secondMean;
    products += one * other;
    firstSquares += one * one;
    secondSquares += other * other;
  }
  const squares = Math.sqrt(firstSquares * secondSquares);
  return squares > 0 ? products / squares : 0;
}

/** Each hop counts by its weight, however loud it is. */
function pitchProfile(chroma: readonly number[], weights: readonly number[]): number[] {
  const profile = NOTE_NAMES.map(() => 0);
  for (let hop = 0; hop * 12 < chroma.length; hop++) {
    let total = 0;
    for (let pitch = 0; pitch < 12; pitch++) total += chroma[hop * 12 + pitch] ?? 0;
    if (total <= 0) continue;
    const weight = (weights[hop] ?? 1) / total;
    for (let pitch = 0; pitch < 12; pitch++)
      profile[pitch] = (profile[pitch] ?? 0) + (chroma[hop * 12 + pitch] ?? 0) * weight;
  }
  return profile;
}

export function estimateKey(chroma: readonly number[], weights: readonly number[] = []): KeyEstimate {
  const profile = pitchProfile(chroma, weights);
  if (profile.every((share) => share === 0)) return { key: null, mode: null, confidence: 0 };
  const candidates = NOTE_NAMES.flatMap((key, tonic) =>
    MODES.map((mode) => {
      const expected = NOTE_NAMES.map((_, pitch) => PROFILES[mode][(pitch - tonic + 12) % 12] ?? 0);
      return { key, mode, likeness: correlation(profile, expected) };
    }),
  ).toSorted((first, second) => second.likeness - first.likeness);
  const [best, second] = candidates;
  if (!best || !second) return { key: null, mode: null, confidence: 0 };
  const lead = clamp((best.likeness - second.likeness) * 8 + 0.4, 0, 1);
  const confidence = roundTo(clamp(best.likeness, 0, 1) * lead, 2);
  return best.likeness < LEAST_LIKENESS
    ? { key: null, mode: null, confidence }
    : { key: best.key, mode: best.mode, confidence };
}
