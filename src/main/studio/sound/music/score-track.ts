// How well a track suits a video, and how it is laid under it.
import { clamp, roundTo } from '../../../../shared/basics/numbers.ts';
import type { Features } from '../analysis/features.ts';
import { mean, tenths } from '../../../../shared/audio/statistics.ts';
import type { SoundEntry } from '../library/entry.ts';
import { rangeFit } from '../ranking/feature-fit.ts';
import { fmtSec, type SoundPick } from '../ranking/pick.ts';
import { MUSIC_RULES } from '../rules/mixing.ts';
import type { SoundTimeline } from '../spotting/timeline.ts';
import { musicTargets, paceFit } from '../theory/mood.ts';
import { type Arc, briefFromWords, type MusicBrief } from './words-brief.ts';

const SHORTEST_SEC = 8;
/** More speech than this, and the music makes room for it. */
const SPOKEN_VIDEO = 0.2;
/** By how much calm music is quieter than driving music, where nobody speaks. */
const CALM_DB = 16;
const MOST_REASONS = 5;
const MOST_WARNINGS = 3;
const BEATS_IN_BAR = 4;

export interface MusicContext {
  brief: MusicBrief;
  durationSec: number;
  cuts: readonly number[];
  /** The share of the video in which someone speaks. */
  speechFrac: number;
}

export interface MusicPick extends SoundPick {
  /** Where in the file it begins. */
  startSec: number;
  /** Where in the video its lift lands. */
  riseAtSec: number | null;
  /** Where in the video it begins to fade. */
  fadeOutAtSec: number;
  bedDb: number;
}

interface Judgement {
  why: string[];
  warn: string[];
}

export function contextFromTimeline(timeline: SoundTimeline, brief: MusicBrief): MusicContext {
  const { durationSec, cuts, speech } = timeline;
  const spoken = speech.reduce((total, [start, end]) => total + end - start, 0);
  return { brief, durationSec, cuts, speechFrac: durationSec > 0 ? clamp(spoken / durationSec, 0, 1) : 0 };
}

/** How much louder it is from a second on than shortly before. */
const liftOf = (levels: readonly number[], at: number) =>
  mean(levels.slice(at, at + 3)) - mean(levels.slice(at - 4, at - 1));

/** How the loudness moves: its rise over the whole track, and its greatest lift. */
function energyShape(levels: readonly number[]): {
  slope: number;
  liftAt: number | null;
  lift: number;
} {
  if (levels.filter((level) => level > -60).length < 6) return { slope: 0, liftAt: null, lift: 0 };
  const middle = (levels.length - 1) / 2;
  const average = mean(levels);
  let [products, squares] = [0, 0];
  for (const [at, level] of levels.entries()) {
    products += (at - middle) * (level - average);
    squares += (at - middle) ** 2;
  }
  let best: { liftAt: number | null; lift: number } = { liftAt: null, lift: 0 };
  for (let at = 4; at <= levels.length - 3; at++) {
    const lift = liftOf(levels, at);
    if (lift > best.lift) best = { liftAt: at, lift };
  }
  return { slope: (products / squares) * levels.length, ...best };
}

function moodFit(
  features: Features,
  bpm: number | null,
  brief: MusicBrief,
  { why, warn }: Judgement,
): number {
  const { subtext, valence, arousal } = brief;
  const under = subtext ? briefFromWords(subtext).valence : null;
  const targets = musicTargets(under === null ? valence : (valence + 2 * under) / 3, arousal);
  const underMode = under !== null && Math.abs(under) > 0.2 ? (under < 0 ? 'minor' : 'major') : null;
  const wantedMode = underMode ?? targets.mode;
  const tempoAt = (tempo: number) => rangeFit(tempo, targets.bpm, 0.6);
  const tempo = bpm ? Math.max(tempoAt(bpm), 0.8 * tempoAt(2 * bpm), 0.8 * tempoAt(bpm / 2)) : 0.5;
  const { key, mode, centroidHz, onsetRate } = features;
  const modeScore = !wantedMode || !mode ? 0.6 : mode === wantedMode ? 1 : 0.25;
  if (modeScore === 0.25) warn.push(`it is in ${mode}, the mood wants ${wantedMode}`);
  const light = centroidHz > 0 ? rangeFit(centroidHz, targets.centroidHz, 0.8) : 1;
  const busy = rangeFit(Math.max(0.05, onsetRate), targets.onsetRate, 0.8);
  if (modeScore === 1 && key)
    why.push(
      `${key} ${mode}: ${mode === 'minor' ? 'darker' : 'brighter'}, as the ${subtext ? 'subtext' : 'mood'} asks`,
    );
  if (tempo > 0.8 && bpm) why.push(`${Math.round(bpm)} BPM carries the energy`);
  return 0.3 * tempo + 0.3 * modeScore + 0.2 * light + 0.2 * busy;
}

function voiceFactor(
  features: Features,
  { brief, speechFrac }: MusicContext,
  { why, warn }: Judgement,
): number {
  if (speechFrac <= SPOKEN_VIDEO) return 1;
  let factor = 1;
  if (features.vocalLikelihood > 0.55 && brief.instrumental) {
    factor = 0.15;
    warn.push('singing, or a melody in the voice range; it will fight the voice');
  }
  if (features.bands.presence > MUSIC_RULES.presenceMaxUnderSpeechDb) {
    factor *= 0.7;
    warn.push('busy in the voice range');
  }
  if (factor === 1) why.push('leaves room for the voice');
  return factor;
}

function rhythmFit(cuts: readonly number[], bpm: number | null, { why }: Judgement): number {
  const intervals = cuts
    .slice(1)
    .map((cut, index) => cut - (cuts[index] ?? 0))
    .filter((interval) => interval > 0.3)
    .toSorted((first, second) => first - second);
  const pace = paceFit(bpm, intervals[intervals.length >> 1] ?? null);
  if (pace > 0.8 && intervals.length >= 3) why.push('its beat lines up with your cutting rhythm');
  return pace;
}

function arcFit({ energy, lra }: Features, arc: Arc, { why }: Judgement): number {
  const { slope, lift } = energyShape(energy);
  const fits: Readonly<Record<Arc, number>> = {
    build: 0.5 + slope / 12,
    fall: 0.5 - slope / 12,
    'build-drop': lift / 8,
    steady: 1 - lra / 14,
    wave: 0.6,
  };
  const fit = clamp(fits[arc], 0, 1);
  if (fit > 0.75 && arc !== 'steady')
    why.push(arc === 'fall' ? 'it winds down like the video' : 'it builds the way the video does');
  return fit;
}

function lengthFactor({ durationSec, loopable }: Features, videoSec: number, { warn }: Judgement): number {
  if (durationSec >= videoSec - 2) return 1;
  const [own, video] = [fmtSec(durationSec), fmtSec(videoSec)];
  warn.push(loopable ? `loops (${own}) to cover ${video}` : `only ${own}; the video is ${video}`);
  return loopable ? 0.75 : clamp(durationSec / videoSec, 0.2, 0.7);
}

/** Where the file starts, so that it lifts at the climax of the video and still lasts to its end. */
function placeLift(
  features: Features,
  barSec: number | null,
  { brief, durationSec: videoSec }: MusicContext,
  { why, warn }: Judgement,
): { startSec: number; riseAtSec: number | null } {
  const { sections, energy, durationSec, beatPhaseSec } = features;
  const { liftAt, lift } = energyShape(energy);
  const { climaxSec } = brief;
  const changes = [...sections, ...(liftAt === null ? [] : [liftAt])];
  if (climaxSec === null || changes.length === 0) return { startSec: 0, riseAtSec: null };
  const latestSec = durationSec - videoSec;
  const [change] = changes
    .filter((at) => at >= climaxSec && at - climaxSec <= latestSec)
    // It may also become quiet, or go on as loud with other chords.
    .filter((at) => liftOf(energy, at) >= lift / 2)
    .toSorted((first, second) => first - second);
  if (change === undefined) {
    warn.push("its lift can't be placed on the climax");
    return { startSec: 0, riseAtSec: null };
  }
  const wanted = change - climaxSec;
  const snapped = barSec
    ? beatPhaseSec + Math.round((wanted - beatPhaseSec) / barSec) * barSec
    : Math.round(wanted);
  const startSec = clamp(snapped, 0, latestSec);
  const riseAtSec = tenths(change - startSec);
  why.push(`start it at ${fmtSec(startSec)} so its lift lands on your climax at ${fmtSec(riseAtSec)}`);
  return { startSec: roundTo(startSec, 2), riseAtSec };
}

/** The fade begins on a bar line, when one lies in the second half. */
function placeFade(
  { beatPhaseSec }: Features,
  startSec: number,
  barSec: number | null,
  videoSec: number,
  { why }: Judgement,
): number {
  const [shortest, longest] = MUSIC_RULES.fadeOutSec;
  const usual = Math.max(0, videoSec - clamp(0.08 * videoSec, shortest, longest));
  if (!barSec) return roundTo(usual, 2);
  why.push('edits and the fade fall on bar lines');
  const barLine = beatPhaseSec + Math.floor((startSec + usual - beatPhaseSec) / barSec) * barSec;
  return roundTo(barLine - startSec > videoSec / 2 ? barLine - startSec : usual, 2);
}

/** Null when it was not measured, or is too short to be music. */
export function scoreTrack(entry: SoundEntry, context: MusicContext): MusicPick | null {
  const { features, taggedBpm } = entry;
  if (!features || features.durationSec < SHORTEST_SEC) return null;
  const { brief, durationSec: videoSec, cuts, speechFrac } = context;
  const judged: Judgement = { why: [], warn: [] };
  const bpm = features.bpm || taggedBpm || null;
  const fit = moodFit(features, bpm, brief, judged);
  const voice = voiceFactor(features, context, judged);
  const pace = rhythmFit(cuts, bpm, judged);
  const arc = arcFit(features, brief.arc, judged);
  const length = lengthFactor(features, videoSec, judged);

  const barSec = bpm ? (60 * BEATS_IN_BAR) / bpm : null;
  const { startSec, riseAtSec } = placeLift(features, barSec, context, judged);
  const fadeOutAtSec = placeFade(features, startSec, barSec, videoSec, judged);
  const left = features.durationSec - (startSec + videoSec);
  if (left > -1 && left < 3) judged.why.push("its own ending lands with the video's");

  const aloneDb = MUSIC_RULES.bedAloneDb + Math.min(0, Math.round(CALM_DB * (brief.arousal - 0.5)));
  const bedDb = speechFrac > SPOKEN_VIDEO ? MUSIC_RULES.bedUnderVoiceDb : aloneDb;
  const score = clamp(0.4 * fit + 0.15 * pace + 0.15 * arc + 0.15 * length + 0.15, 0, 1) * voice;
  return {
    entry,
    score: roundTo(score, 3),
    why: judged.why.slice(0, MOST_REASONS),
    warn: judged.warn.slice(0, MOST_WARNINGS),
    offsetMs: startSec > 0 ? -Math.round(startSec * 1000) : 0,
    gainDb: bedDb,
    startSec,
    riseAtSec,
    fadeOutAtSec,
    bedDb,
  };
}
