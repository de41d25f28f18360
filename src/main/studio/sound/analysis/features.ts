// What the sound library judges a sound by, worked out from its analysis.
import { clamp, roundTo } from '../../../../shared/basics/numbers.ts';
import type { Mode, NoteName } from '../theory/notes.ts';
import type { AnalysisFrames } from './analyze-pcm.ts';
import { estimateKey } from './key.ts';
import { integratedLoudness, loudnessCurve, loudnessRange } from '../../../../shared/audio/loudness.ts';
import { estimateTempo, onsetEnvelope, pickOnsets } from './rhythm.ts';
import { findSections, summariseSeconds } from './sections.ts';
import {
  amplitudeDb,
  deviation,
  hopsIn,
  mean,
  powerDb,
  tenths,
} from '../../../../shared/audio/statistics.ts';

/** Sounds that were measured by another version are measured again. */
export const FEATURES_VERSION = 1;

export const BAND_NAMES = ['sub', 'low', 'lowmid', 'presence', 'high', 'air'] as const;
export type BandName = (typeof BAND_NAMES)[number];

/** With less confidence than this, a tempo is only a guess. */
export const STEADY_BEAT = 0.3;

export type SoundKind = 'unknown' | 'oneshot' | 'speech' | 'loop' | 'music' | 'ambience';

export interface Features {
  v: typeof FEATURES_VERSION;
  /** Of the whole file, of which only the start may have been analysed. */
  durationSec: number;
  sampleRate: number;
  channels: number;
  lufs: number;
  lra: number;
  peakDb: number;
  peakAtMs: number;
  attackMs: number;
  tailMs: number;
  /** The brightness. */
  centroidHz: number;
  /** Each band's share of the power, in dB. */
  bands: Readonly<Record<BandName, number>>;
  onsetRate: number;
  /** 0 when no tempo was found. */
  bpm: number;
  bpmConfidence: number;
  beatPhaseSec: number;
  key: NoteName | null;
  mode: Mode | null;
  keyConfidence: number;
  /** The loudness of each second. */
  energy: readonly number[];
  /** The seconds at which the material changes. */
  sections: readonly number[];
  stereoCorrelation: number;
  vocalLikelihood: number;
  kind: SoundKind;
  /** The end meets the start at the same level. */
  loopable: boolean;
}

const SHORTEST_WITH_SECTIONS_SEC = 20;

/** The loudest hop, and how loud it is. */
function loudestOf(levels: readonly number[]): { hop: number; level: number } {
  let loudest = { hop: 0, level: 0 };
  for (const [hop, level] of levels.entries()) if (level > loudest.level) loudest = { hop, level };
  return loudest;
}

/** How many hops the sound takes to rise to its loudest, and to fall away from it. */
function slopes(rms: readonly number[]): { attack: number; tail: number } {
  const { hop: loudest, level } = loudestOf(rms);
  const risen = Math.max(0, level > 0 ? rms.findIndex((each) => each >= 0.9 * level) : loudest);
  let start = risen;
  while (start > 0 && (rms[start - 1] ?? 0) >= 0.1 * level && level > 0) start--;
  const falling = level > 0 ? rms.findLastIndex((each) => each >= 0.5 * level) : loudest;
  let end = falling;
  while (end + 1 < rms.length && (rms[end + 1] ?? 0) >= 0.01 * level && level > 0) end++;
  return { attack: risen - start, tail: end - falling };
}

function spectrum({ bands, centroid }: AnalysisFrames): Pick<Features, 'bands' | 'centroidHz'> {
  const powers = BAND_NAMES.map(() => 0);
  let [total, weighted] = [0, 0];
  for (const [hop, frequency] of centroid.entries()) {
    let power = 0;
    for (let band = 0; band < BAND_NAMES.length; band++) {
      const inBand = bands[hop * BAND_NAMES.length + band] ?? 0;
      powers[band] = (powers[band] ?? 0) + inBand;
      power += inBand;
    }
    total += power;
    weighted += power * frequency;
  }
  const share = (band: number) => tenths(total > 0 ? powerDb((powers[band] ?? 0) / total) : -120);
  const [sub, low, lowmid, presence, high, air] = [
    share(0),
    share(1),
    share(2),
    share(3),
    share(4),
    share(5),
  ];
  return {
    centroidHz: total > 0 ? Math.round(weighted / total) : 0,
    bands: { sub, low, lowmid, presence, high, air },
  };
}

/** How much the level sways at the pace of syllables, from 0 to 1. */
function modulationRatio(rms: readonly number[], hopSec: number): number {
  const hops = rms.slice(0, Math.round(30 / hopSec));
  if (hops.length * hopSec < 2) return 0;
  const levels = hops.map((level) => amplitudeDb(level + 1e-6));
  const average = mean(levels);
  let [total, syllables] = [0, 0];
  for (let frequency = 0.5; frequency <= 12; frequency += 0.5) {
    let [cosines, sines] = [0, 0];
    for (const [hop, level] of levels.entries()) {
      const angle = 2 * Math.PI * frequency * hop * hopSec;
      cosines += (level - average) * Math.cos(angle);
      sines += (level - average) * Math.sin(angle);
    }
    const power = cosines * cosines + sines * sines;
    total += power;
    if (frequency >= 3 && frequency <= 7) syllables += power;
  }
  return total > 1e-9 ? clamp((syllables / total - 0.4) / 0.4, 0, 1) : 0;
}

function vocalLikelihood({ rms, voice, flat }: AnalysisFrames, loudest: number, hopSec: number): number {
  const heard = [...rms.keys()].filter((hop) => loudest > 0 && (rms[hop] ?? 0) >= 0.05 * loudest);
  const voiced = heard.filter((hop) => (voice[hop] ?? 0) > 0.45 && (flat[hop] ?? 1) < 0.25);
  const share = heard.length > 0 ? voiced.length / heard.length : 0;
  return roundTo(clamp(0.65 * share + 0.35 * modulationRatio(rms, hopSec), 0, 1), 2);
}

function isLoopable(rms: readonly number[], loudest: number, hopSec: number): boolean {
  const edge = hopsIn(0.05, hopSec);
  if (rms.length <= 4 * edge) return false;
  const [start, end] = [mean(rms.slice(0, edge)), mean(rms.slice(-edge))];
  return Math.min(start, end) > 0.1 * loudest && Math.abs(amplitudeDb(start) - amplitudeDb(end)) < 4;
}

type KindFacts = Pick<
  Features,
  'durationSec' | 'loopable' | 'vocalLikelihood' | 'bpmConfidence' | 'keyConfidence' | 'onsetRate'
> & { levelSpread: number };

function kindOf(facts: KindFacts): SoundKind {
  const { durationSec, loopable, bpmConfidence, keyConfidence } = facts;
  if (durationSec <= 0) return 'unknown';
  if (durationSec < 6 && !loopable) return 'oneshot';
  if (facts.vocalLikelihood > 0.65 && bpmConfidence < 0.3 && keyConfidence < 0.3) return 'speech';
  if (durationSec <= 40 && loopable && bpmConfidence >= 0.25) return 'loop';
  if (durationSec >= 20 && (bpmConfidence >= 0.25 || keyConfidence >= 0.3)) return 'music';
  if (durationSec >= 5 && facts.onsetRate < 1.5 && facts.levelSpread < 6) return 'ambience';
  if (durationSec < 12) return 'oneshot';
  return bpmConfidence >= 0.2 ? 'music' : 'ambience';
}

/** `durationSec` is the decoder's, for the whole file. */
export function computeFeatures(frames: AnalysisFrames, durationSec: number): Features {
  const { sampleRate, channels, hop, rms, kms, stereoCorrelation } = frames;
  const hopSec = hop / sampleRate;
  const inMs = (hops: number) => Math.round(hops * hopSec * 1000);
  const duration = roundTo(durationSec > 0 ? durationSec : frames.durationSec, 2);
  const loudest = loudestOf(rms).level;
  const { attack, tail } = slopes(rms);
  const envelope = onsetEnvelope(frames.flux, hopSec);
  const onsets = pickOnsets(envelope, hopSec).length;
  const tempo = estimateTempo(envelope, hopSec);
  const { key, mode, confidence: keyConfidence } = estimateKey(frames.chroma, rms);
  const heard = rms.filter((level) => level > 0.05 * loudest).map(amplitudeDb);
  const judged = {
    onsetRate: roundTo(onsets / Math.max(0.5, frames.durationSec), 2),
    bpmConfidence: tempo.confidence,
    keyConfidence,
    vocalLikelihood: vocalLikelihood(frames, loudest, hopSec),
    loopable: isLoopable(rms, loudest, hopSec),
  };
  return {
    v: FEATURES_VERSION,
    durationSec: duration,
    sampleRate,
    channels,
    lufs: integratedLoudness(kms, hopSec),
    lra: loudnessRange(kms, hopSec),
    peakDb: tenths(amplitudeDb(frames.samplePeak)),
    peakAtMs: inMs(loudestOf(frames.peak).hop),
    attackMs: inMs(attack),
    tailMs: inMs(tail),
    ...spectrum(frames),
    bpm: tempo.bpm,
    beatPhaseSec: tempo.phaseSec,
    key,
    mode,
    energy: loudnessCurve(kms, hopSec),
    sections: duration >= SHORTEST_WITH_SECTIONS_SEC ? findSections(summariseSeconds(frames, hopSec)) : [],
    stereoCorrelation,
    ...judged,
    kind: kindOf({ ...judged, durationSec: duration, levelSpread: deviation(heard) }),
  };
}
