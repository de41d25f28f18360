// Finds the sounds that fit a request, with reasons and cautions for each.
import { clamp, roundTo } from '../../../../shared/basics/numbers.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { Features, SoundKind } from '../analysis/features.ts';
import type { SoundEntry } from '../library/entry.ts';
import { MUSIC_RULES, PRODUCER_RULES } from '../rules/mixing.ts';
import { type MomentKind, type MomentLayer, MOMENTS, type WantedFeatures } from '../rules/moments.ts';
import type { Taste } from '../taste/boost.ts';
import { keysCompatible } from '../theory/mood.ts';
import type { Mode } from '../theory/notes.ts';
import { bestPicks } from './best-picks.ts';
import { featureFit } from './feature-fit.ts';
import { entryWords, isUnnamed, type TextFit, textFit, wantedWords } from './match-words.ts';
import { type SoundPick } from './pick.ts';

const USUAL_LIMIT = 8;
const MOST_REASONS = 4;
const MOST_WARNINGS = 3;
/** In octaves: a tempo this close is the same. */
const SAME_TEMPO = 0.03;

export interface SoundRequest {
  words: readonly string[];
  moment?: MomentKind | null;
  layer?: MomentLayer;
  kind?: SoundKind | null;
  durationSec?: number | null;
  bpm?: number | null;
  key?: string | null;
  mode?: Mode | null;
  underSpeech?: boolean;
  exclude?: ReadonlySet<string>;
}

export interface RankOptions {
  limit?: number;
  taste?: Taste;
}

interface Judgement {
  why: string[];
  warn: string[];
}

function wantedFeatures({ layer, kind, durationSec }: SoundRequest): WantedFeatures {
  const [shortest, longest] = kind === 'music' ? [0.9, 4] : [0.6, 1.6];
  return {
    ...(kind && { kind: [kind] }),
    ...(durationSec && { durationSec: [shortest * durationSec, longest * durationSec] }),
    ...layer?.feature,
  };
}

function tempoFactor(entry: SoundEntry, bpm: number, { why, warn }: Judgement): number {
  const own = entry.features?.bpm || entry.taggedBpm;
  if (!own) return 1;
  const octaves = Math.log2(own / bpm);
  if (Math.abs(octaves) < SAME_TEMPO) {
    why.push(`${own} BPM, on tempo`);
    return 1;
  }
  if (Math.abs(Math.abs(octaves) - 1) < SAME_TEMPO) {
    why.push(`${own} BPM, half/double time`);
    return 0.8;
  }
  warn.push(`${own} BPM (wanted ${bpm})`);
  return clamp(1 - 6 * Math.abs(octaves), 0.1, 1);
}

function keyFactor(entry: SoundEntry, key: string, mode: string | null, { why, warn }: Judgement): number {
  const { features, taggedKey } = entry;
  const [taggedNote = null] = taggedKey?.split(' ') ?? [];
  const taggedMode = taggedKey && (taggedKey.includes('minor') ? 'minor' : 'major');
  const ownKey = features?.key ?? taggedNote;
  const ownMode = features?.mode ?? taggedMode;
  const own = `${ownKey} ${ownMode ?? ''}`;
  const fits = keysCompatible(ownKey, ownMode, key, mode);
  if (fits) why.push(collapseSpaces(`${own} sits with ${key} ${mode ?? ''}`));
  if (fits === false) warn.push(collapseSpaces(`${own} clashes with ${key}`));
  return fits === false ? 0.4 : 1;
}

function musicalFactor(entry: SoundEntry, { bpm, key, mode }: SoundRequest, judged: Judgement): number {
  return (
    (bpm ? tempoFactor(entry, bpm, judged) : 1) * (key ? keyFactor(entry, key, mode ?? null, judged) : 1)
  );
}

function penaltyOf(features: Features, { underSpeech, kind }: SoundRequest, warn: string[]): number {
  const { peakDb, lufs, durationSec, channels, stereoCorrelation, bands, vocalLikelihood } = features;
  const wantsMusic = kind === 'music' || kind === 'loop';
  const faults: readonly (readonly [applies: boolean, warning: string, penalty: number])[] = [
    [peakDb > -0.1, 'touches 0 dBFS: it may be clipped', 0.08],
    [lufs < -45 && durationSec > 0.3, 'very quiet recording', 0],
    [
      channels > 1 && stereoCorrelation < PRODUCER_RULES.monoRiskCorrelation,
      'parts of it cancel in mono (phones)',
      0.05,
    ],
    [
      underSpeech === true && bands.presence > MUSIC_RULES.presenceMaxUnderSpeechDb,
      'loud in the voice range: it will fight the words',
      0.15,
    ],
    [
      underSpeech === true && vocalLikelihood > 0.55 && wantsMusic,
      'singing, or a melody in the voice range: not under speech',
      0.35,
    ],
  ];
  let total = 0;
  for (const [applies, warning, penalty] of faults) {
    if (!applies) continue;
    warn.push(warning);
    total += penalty;
  }
  return total;
}

/** How long before the moment the file has to start. */
function offsetOf(features: Features | null, moment: MomentKind | null | undefined): number {
  if (!features || !moment) return 0;
  const { peakAtMs, attackMs } = features;
  const point = MOMENTS[moment].align === 'peak' ? peakAtMs : Math.max(0, peakAtMs - attackMs);
  return point > 0 ? -Math.round(point) : 0;
}

function nameReason({ ucs }: SoundEntry, { matched }: TextFit): string[] {
  if (matched.length === 0) return [];
  const named = matched.slice(0, 3).map((word) => `"${word}"`);
  return [`named for ${named.join(', ')}${ucs ? ` (${ucs.toLowerCase()})` : ''}`];
}

/** Null when the entry does not answer the request at all. */
function judge(entry: SoundEntry, request: SoundRequest, plan: Plan, taste?: Taste): SoundPick | null {
  const { features } = entry;
  if (request.exclude?.has(entry.id)) return null;
  const hasWords = plan.wanted.words.length > 0;
  const text = textFit(entry, plan.wanted);
  if (hasWords && text.matched.length === 0 && !(features && isUnnamed(entry))) return null;

  const fit = features ? featureFit(features, plan.features) : { score: 0.5, why: [], warn: [] };
  const judged: Judgement = { why: [...nameReason(entry, text), ...fit.why], warn: fit.warn };
  const factor = musicalFactor(entry, request, judged);
  const penalty = features ? penaltyOf(features, request, judged.warn) : 0;
  const liking = taste?.(entry.id, request.moment ?? 'search', features, [...entryWords(entry)]);
  if (liking?.why) judged.why.push(liking.why);
  if (!features && entry.error) judged.warn.push(entry.error);

  const textWeight = hasWords ? 0.4 : 0.1;
  const fitWeight = features ? 0.45 : 0.15;
  const plain = (text.score * textWeight + fit.score * fitWeight) / (textWeight + fitWeight);
  const score = clamp(plain * factor + 0.2 * (liking?.boost ?? 0) - penalty, 0, 1.2);
  const speechDb = request.underSpeech && request.moment ? MOMENTS[request.moment].underSpeechDb : 0;
  return {
    entry,
    score: roundTo(score, 3),
    why: judged.why.slice(0, MOST_REASONS),
    warn: judged.warn.slice(0, MOST_WARNINGS),
    offsetMs: offsetOf(features, request.moment),
    gainDb: (request.layer?.gainDb ?? 0) + speechDb,
  };
}

interface Plan {
  wanted: ReturnType<typeof wantedWords>;
  features: WantedFeatures;
}

/** The best first. */
export async function rankEntries(
  entries: readonly SoundEntry[],
  request: SoundRequest,
  { limit = USUAL_LIMIT, taste }: RankOptions = {},
): Promise<SoundPick[]> {
  const plan: Plan = {
    wanted: wantedWords(request.words),
    features: wantedFeatures(request),
  };
  return bestPicks(entries, limit, (entry) => judge(entry, request, plan, taste));
}
