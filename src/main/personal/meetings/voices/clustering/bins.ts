// Lays overlapping windows on one timeline of short bins, where they vote on who speaks.
import type { Stretch } from '../../speakers/timeline.ts';
import { FRAME_STEP, frameCentre, LOCAL_SPEAKERS, WINDOW_SAMPLES } from '../analysis/windows.ts';
import { type AnalysedWindow, SAMPLES_PER_MS, type SpeakerRun } from '../records.ts';

const BIN_MS = 10;
const FRAME_MS = FRAME_STEP / SAMPLES_PER_MS;
const WINDOW_MS = WINDOW_SAMPLES / SAMPLES_PER_MS;
const NO_VOICE = -1;

/** The timeline begins with the earliest window. */
export function originOf(windows: readonly AnalysedWindow[]): number {
  return windows.reduce((earliest, { startMs }) => Math.min(earliest, startMs), Infinity);
}

/** How long runs last together. Overlapping windows hear each moment several times, and it counts once. */
export function spokenMs(
  runs: readonly { window: AnalysedWindow; run: SpeakerRun }[],
  origin: number,
): number {
  const spans = runs
    .map(({ window: { startMs }, run: { from, to } }) => ({
      first: Math.floor((startMs + from * FRAME_MS - origin) / BIN_MS),
      end: Math.ceil((startMs + to * FRAME_MS - origin) / BIN_MS),
    }))
    .sort((one, other) => one.first - other.first);
  let [bins, reached] = [0, 0];
  for (const { first, end } of spans) {
    bins += Math.max(0, end - Math.max(first, reached));
    reached = Math.max(reached, end);
  }
  return bins * BIN_MS;
}

class Ballot {
  readonly #origin: number;
  readonly size: number;
  /** For each bin, the frames that touch it. */
  readonly #frames: Uint16Array;
  /** For each bin, the speakers in those frames. */
  readonly #speakers: Uint16Array;
  /** For each voice, its votes in each bin. */
  readonly #votes: Uint16Array[];

  constructor(windows: readonly AnalysedWindow[], voices: number) {
    this.#origin = originOf(windows);
    const end = windows.reduce((latest, { startMs }) => Math.max(latest, startMs), -Infinity) + WINDOW_MS;
    this.size = Math.ceil((end - this.#origin) / BIN_MS) + 1;
    this.#frames = new Uint16Array(this.size);
    this.#speakers = new Uint16Array(this.size);
    this.#votes = Array.from({ length: voices }, () => new Uint16Array(this.size));
  }

  count({ startMs, validFrames, activity, runs }: AnalysedWindow, voiceOf: ReadonlyMap<SpeakerRun, number>) {
    const voiceAt = new Int16Array(validFrames * LOCAL_SPEAKERS).fill(NO_VOICE);
    for (const run of runs)
      for (let frame = run.from; frame < run.to; frame++)
        voiceAt[frame * LOCAL_SPEAKERS + run.speaker] = voiceOf.get(run) ?? NO_VOICE;

    for (let frame = 0; frame < validFrames; frame++) {
      const centre = startMs + frameCentre(frame) / SAMPLES_PER_MS - this.#origin;
      const first = Math.max(0, Math.floor((centre - FRAME_MS / 2) / BIN_MS));
      const last = Math.min(this.size - 1, Math.floor((centre + FRAME_MS / 2) / BIN_MS));
      for (let bin = first; bin <= last; bin++) {
        this.#frames[bin] = (this.#frames[bin] ?? 0) + 1;
        for (let speaker = 0; speaker < LOCAL_SPEAKERS; speaker++) {
          const place = frame * LOCAL_SPEAKERS + speaker;
          if (activity[place] !== 1) continue;
          this.#speakers[bin] = (this.#speakers[bin] ?? 0) + 1;
          const votes = this.#votes[voiceAt[place] ?? NO_VOICE];
          if (votes) votes[bin] = (votes[bin] ?? 0) + 1;
        }
      }
    }
  }

  /** The voices with the most votes, as many as spoke on average; of equals the first. */
  elected(bin: number): number[] {
    const frames = this.#frames[bin] ?? 0;
    const seats = frames === 0 ? 0 : Math.round((this.#speakers[bin] ?? 0) / frames);
    if (seats === 0) return [];
    const votesFor = (voice: number) => this.#votes[voice]?.[bin] ?? 0;
    return [...this.#votes.keys()]
      .filter((voice) => votesFor(voice) > 0)
      .sort((one, other) => votesFor(other) - votesFor(one))
      .slice(0, seats);
  }

  timeOf(bin: number): number {
    return this.#origin + bin * BIN_MS;
  }
}

interface NumberedTurn extends Stretch {
  voice: number;
}

/** By start. */
export function voiceTurns(
  windows: readonly AnalysedWindow[],
  voiceOf: ReadonlyMap<SpeakerRun, number>,
  voices: number,
): NumberedTurn[] {
  const ballot = new Ballot(windows, voices);
  for (const window of windows) ballot.count(window, voiceOf);

  const turns: NumberedTurn[] = [];
  /** When each voice that speaks began. */
  const speaking = new Map<number, number>();
  for (let bin = 0; bin <= ballot.size; bin++) {
    const elected = bin < ballot.size ? ballot.elected(bin) : [];
    for (const [voice, start] of speaking) {
      if (elected.includes(voice)) continue;
      turns.push({ voice, start, end: ballot.timeOf(bin) });
      speaking.delete(voice);
    }
    for (const voice of elected) if (!speaking.has(voice)) speaking.set(voice, ballot.timeOf(bin));
  }
  return turns.sort((one, other) => one.start - other.start);
}
