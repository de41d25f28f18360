// How well a sound's measurements suit what is wanted, and what to say of it.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { BandName, Features, SoundKind } from '../analysis/features.ts';
import { mean } from '../../../../shared/audio/statistics.ts';
import type { WantedFeatures } from '../rules/moments.ts';
import { fmtSec } from './pick.ts';

export interface FeatureFit {
  score: number;
  why: string[];
  warn: string[];
}

const KIND_WORDS: Readonly<Record<SoundKind, string>> = {
  oneshot: 'a single hit',
  loop: 'a loop',
  ambience: 'an ambience',
  music: 'music',
  speech: 'speech',
  unknown: 'unknown',
};

const BAND_WORDS: Readonly<Record<BandName, string>> = {
  sub: 'sub-bass',
  low: 'low end',
  lowmid: 'low mids',
  presence: 'voice range (1–4 kHz)',
  high: 'highs',
  air: 'air',
};

/** An upper end of the wanted attack that asks for a hit, and a lower one that asks for a build. */
const SHARP_MS = 40;
const BUILD_MS = 150;
const SHORT_TAIL_MS = 700;

type Range = readonly [lowest: number, highest: number];

/** 1 within the range, and less for each octave outside it. */
export function rangeFit(value: number, [lowest, highest]: Range, softness = 1): number {
  if (value >= lowest && value <= highest) return 1;
  const end = value < lowest ? lowest : highest;
  const size = (each: number) => Math.max(0.001, Math.abs(each));
  return clamp(1 - Math.abs(Math.log2(size(value) / size(end))) / (2 * softness), 0, 1);
}

function fitAttack(attackMs: number, [lowest, highest]: Range, { why, warn }: FeatureFit): number {
  const fit = rangeFit(Math.max(1, attackMs), [Math.max(1, lowest), highest]);
  const wantsHit = highest <= SHARP_MS;
  if (fit > 0.8 && wantsHit) why.push(`sharp attack (${Math.round(attackMs)} ms): a clean hit on the frame`);
  else if (fit > 0.8 && lowest >= BUILD_MS) why.push(`builds over ${fmtSec(attackMs / 1000)}`);
  else if (fit < 0.5)
    warn.push(
      wantsHit
        ? `soft start (${Math.round(attackMs)} ms): the hit will feel late`
        : 'starts too abruptly for a build',
    );
  return fit;
}

function fitTail(tailMs: number, [lowest, highest]: Range, { why, warn }: FeatureFit): number {
  const fit = rangeFit(Math.max(1, tailMs), [Math.max(1, lowest), highest]);
  if (fit > 0.8 && highest <= SHORT_TAIL_MS)
    why.push(`short tail (${Math.round(tailMs)} ms): won't smear the next shot`);
  else if (fit < 0.5 && tailMs > highest)
    warn.push(`long tail (${fmtSec(tailMs / 1000)}): fade it out early`);
  return fit;
}

function brightness(centroidHz: number): string {
  if (centroidHz > 2500) return `bright (${(centroidHz / 1000).toFixed(1)} kHz)`;
  return `${centroidHz < 500 ? 'low and round' : 'mid-weighted'} (${centroidHz} Hz)`;
}

export function featureFit(features: Features, wanted: WantedFeatures): FeatureFit {
  const { kind, durationSec, attackMs, tailMs, centroidHz, strong = [], weak = [] } = wanted;
  const result: FeatureFit = { score: 0.5, why: [], warn: [] };
  const { why, warn } = result;
  const scores: number[] = [];
  if (kind) {
    const fits = kind.includes(features.kind);
    scores.push(fits ? 1 : 0.3);
    const wantedWords = kind.map((each) => KIND_WORDS[each]).join(' or ');
    if (!fits) warn.push(`it measures as ${KIND_WORDS[features.kind]}, not ${wantedWords}`);
  }
  if (durationSec) {
    const fit = rangeFit(features.durationSec, durationSec);
    scores.push(fit);
    const [lowest, highest] = durationSec.map(fmtSec);
    if (fit < 0.6) warn.push(`${fmtSec(features.durationSec)} long; ${lowest}–${highest} would fit`);
  }
  if (attackMs) scores.push(fitAttack(features.attackMs, attackMs, result));
  if (tailMs) scores.push(fitTail(features.tailMs, tailMs, result));
  if (centroidHz) {
    const fit = rangeFit(Math.max(20, features.centroidHz), centroidHz);
    scores.push(fit);
    if (fit > 0.8) why.push(brightness(features.centroidHz));
  }
  for (const band of strong) {
    const fit = clamp((features.bands[band] + 14) / 10, 0, 1);
    scores.push(fit);
    if (fit > 0.7) why.push(`real weight in the ${BAND_WORDS[band]}`);
  }
  for (const band of weak) {
    const fit = clamp((-features.bands[band] - 4) / 10, 0, 1);
    scores.push(fit);
    if (fit < 0.4) warn.push(`a lot of ${BAND_WORDS[band]}`);
  }
  if (scores.length > 0) result.score = mean(scores);
  return result;
}
