// Turns the windows of one channel into its voices, and into who spoke when.
import type { AnalysedWindow, ChannelVoices, SpeakerRun } from '../records.ts';
import { agglomerate, groupAlike } from './agglomerate.ts';
import { originOf, spokenMs, voiceTurns } from './bins.ts';
import { cosine, l2normalise, mean } from './vectors.ts';

/** The least speech for a run to shape the clusters. */
const MIN_CLUSTER_MS = 1000;
const MIN_WEIGHT_SEC = 0.25;
/** Clusters that are less alike stay apart. */
const CLUSTER_THRESHOLD = 0.5;
/** The least speech of a voice. */
const MIN_VOICE_MS = 2000;
/** More runs are first grouped, since clustering takes the square of their number. */
const MOST_UNGROUPED = 300;

/** A run with a voice of its own. */
interface HeardRun {
  window: AnalysedWindow;
  run: SpeakerRun;
  /** Of length 1. */
  vector: Float32Array;
  weight: number;
}

/** Which voice each run is, by the place of the voice. */
type RunVoices = Map<SpeakerRun, number>;

function heardRuns(windows: readonly AnalysedWindow[]): HeardRun[] {
  return windows.flatMap((window) =>
    window.runs.flatMap((run) =>
      run.embedding
        ? {
            window,
            run,
            vector: l2normalise(run.embedding),
            weight: Math.max(MIN_WEIGHT_SEC, run.embeddedMs / 1000),
          }
        : [],
    ),
  );
}

function centroidOf(runs: readonly HeardRun[]): Float32Array {
  return mean(
    runs.map(({ vector }) => vector),
    runs.map(({ weight }) => weight),
  );
}

function clustersOf(runs: readonly HeardRun[]): HeardRun[][] {
  const groups =
    runs.length > MOST_UNGROUPED
      ? groupAlike(runs.map(({ vector }) => vector)).map((places) => places.flatMap((at) => runs[at] ?? []))
      : runs.map((run) => [run]);
  const weights = groups.map((group) => group.reduce((total, { weight }) => total + weight, 0));
  const clusters: HeardRun[][] = [];
  for (const [at, label] of agglomerate(groups.map(centroidOf), CLUSTER_THRESHOLD, weights).entries())
    (clusters[label] ??= []).push(...(groups[at] ?? []));
  return clusters;
}

/** Those with enough speech, or else the one with the most. */
function voicesAmong(clusters: readonly HeardRun[][], origin: number): HeardRun[][] {
  const speech = clusters.map((runs) => spokenMs(runs, origin));
  const voices = clusters.filter((_, at) => (speech[at] ?? 0) >= MIN_VOICE_MS);
  return voices.length > 0 ? voices : clusters.slice(speech.indexOf(Math.max(...speech))).slice(0, 1);
}

/** The place of the highest number that `counts`; of equals the first. -1 without one. */
function highest(values: readonly number[], counts: (place: number) => boolean = () => true): number {
  let best = -1;
  for (const [place, value] of values.entries())
    if (counts(place) && (best === -1 || value > (values[best] ?? 0))) best = place;
  return best;
}

function overlap(one: SpeakerRun, other: SpeakerRun): boolean {
  return one.from < other.to && other.from < one.to;
}

/** Two speakers at once are two voices. */
function partOverlaps(
  runs: readonly SpeakerRun[],
  voiceOf: RunVoices,
  likenesses: ReadonlyMap<SpeakerRun, number[]>,
): void {
  for (const [at, one] of runs.entries()) {
    for (const other of runs.slice(at + 1)) {
      const shared = voiceOf.get(one);
      if (shared === undefined || shared !== voiceOf.get(other)) continue;
      if (one.speaker === other.speaker || !overlap(one, other)) continue;
      const likeness = (run: SpeakerRun) => likenesses.get(run)?.[shared] ?? 0;
      const moved = likeness(one) < likeness(other) ? one : other;
      voiceOf.set(
        moved,
        highest(likenesses.get(moved) ?? [], (voice) => voice !== shared),
      );
    }
  }
}

/** A run that was too short to have a voice takes that of the nearest run of its speaker. */
function fillGaps(runs: readonly SpeakerRun[], voiceOf: RunVoices): void {
  for (const run of runs) {
    if (voiceOf.has(run)) continue;
    let [nearest, least]: [number | undefined, number] = [undefined, Infinity];
    for (const other of runs) {
      const voice = other.speaker === run.speaker ? voiceOf.get(other) : undefined;
      const distance = Math.max(0, other.from - run.to, run.from - other.to);
      if (voice !== undefined && distance < least) [nearest, least] = [voice, distance];
    }
    if (nearest !== undefined) voiceOf.set(run, nearest);
  }
}

function assignRuns(
  windows: readonly AnalysedWindow[],
  heard: readonly HeardRun[],
  centroids: readonly Float32Array[],
): RunVoices {
  const likenesses = new Map(
    heard.map(({ run, vector }) => [run, centroids.map((centroid) => cosine(vector, centroid))]),
  );
  const voiceOf: RunVoices = new Map([...likenesses].map(([run, likeness]) => [run, highest(likeness)]));
  for (const { runs } of windows) {
    if (centroids.length > 1) partOverlaps(runs, voiceOf, likenesses);
    fillGaps(runs, voiceOf);
  }
  return voiceOf;
}

/** All windows are of one channel. */
export function clusterVoices(windows: readonly AnalysedWindow[]): ChannelVoices {
  const channel = windows[0]?.channel;
  const heard = heardRuns(windows);
  const telling = heard.filter(({ run }) => run.embeddedMs >= MIN_CLUSTER_MS);
  if (!channel || telling.length === 0) return { voices: [], turns: [] };

  const people = voicesAmong(clustersOf(telling), originOf(windows));
  const centroids = people.map(centroidOf);
  const turns = voiceTurns(windows, assignRuns(windows, heard, centroids), people.length);

  // A voice that won no moment has no turn, and is left out.
  const inOrder = [...new Set(turns.map(({ voice }) => voice))];
  const idOf = (voice: number) => `${channel}-${inOrder.indexOf(voice) + 1}`;
  return {
    voices: inOrder.map((voice) => {
      const own = turns.filter((turn) => turn.voice === voice);
      return {
        id: idOf(voice),
        channel,
        centroid: centroids[voice] ?? new Float32Array(),
        speechMs: own.reduce((total, { start, end }) => total + end - start, 0),
        firstMs: own[0]?.start ?? 0,
      };
    }),
    turns: turns.map(({ voice, start, end }) => ({ voice: idOf(voice), channel, start, end })),
  };
}
