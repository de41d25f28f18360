// Finds where the material of a piece changes.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { AnalysisFrames } from './analyze-pcm.ts';
import { amplitudeDb, deviation, hopsIn, mean } from '../../../../shared/audio/statistics.ts';

/** How many seconds are compared on each side. */
const SIDE = 4;
const LEAST_SECONDS = 10;
const LEAST_GAP = 6;
const MOST_SECTIONS = 8;

export interface SecondSummary {
  /** In dB. */
  energy: number;
  centroid: number;
  /** Twelve shares of 1. */
  chroma: readonly number[];
}

export function summariseSeconds({ rms, centroid, chroma }: AnalysisFrames, hopSec: number): SecondSummary[] {
  const length = hopsIn(1, hopSec);
  return Array.from({ length: Math.ceil(rms.length / length) }, (_, second) => {
    const [from, to] = [second * length, Math.min(rms.length, (second + 1) * length)];
    const pitches = Array.from({ length: 12 }, () => 0);
    for (let at = from * 12; at < to * 12; at++)
      pitches[at % 12] = (pitches[at % 12] ?? 0) + (chroma[at] ?? 0);
    const total = sum(pitches) || 1;
    return {
      energy: amplitudeDb(Math.sqrt(mean(rms.slice(from, to).map((level) => level * level)))),
      centroid: mean(centroid.slice(from, to)),
      chroma: pitches.map((pitch) => pitch / total),
    };
  });
}

function averageOf(seconds: readonly SecondSummary[]): SecondSummary {
  return {
    energy: mean(seconds.map(({ energy }) => energy)),
    centroid: mean(seconds.map(({ centroid }) => centroid)),
    chroma: Array.from({ length: 12 }, (_, pitch) => mean(seconds.map(({ chroma }) => chroma[pitch] ?? 0))),
  };
}

function noveltyAt(seconds: readonly SecondSummary[], at: number): number {
  if (at < SIDE || at > seconds.length - 1 - SIDE) return 0;
  const before = averageOf(seconds.slice(at - SIDE, at));
  const after = averageOf(seconds.slice(at, at + SIDE));
  const pitches = after.chroma.map((share, pitch) => Math.abs(share - (before.chroma[pitch] ?? 0)));
  return (
    Math.abs(after.energy - before.energy) / 6 +
    Math.abs(Math.log2((after.centroid + 1) / (before.centroid + 1))) +
    2 * sum(pitches)
  );
}

/** The strongest changes, in order of time. */
export function findSections(seconds: readonly SecondSummary[]): number[] {
  if (seconds.length < LEAST_SECONDS) return [];
  const novelties = seconds.map((_, at) => noveltyAt(seconds, at));
  const threshold = mean(novelties) + 0.8 * deviation(novelties);
  const candidates = novelties
    .map((novelty, at) => ({ novelty, at }))
    .slice(1, -1)
    .filter(({ novelty, at }) => {
      const around = Math.max(novelties[at - 1] ?? 0, novelties[at + 1] ?? 0);
      return novelty > threshold && novelty >= around;
    })
    .toSorted((first, second) => second.novelty - first.novelty);
  const chosen: number[] = [];
  for (const { at } of candidates) {
    if (chosen.length === MOST_SECTIONS) break;
    if (chosen.every((other) => Math.abs(other - at) >= LEAST_GAP)) chosen.push(at);
  }
  return chosen.toSorted((first, second) => first - second);
}
