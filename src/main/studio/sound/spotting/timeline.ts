// An edit as sound design sees it: its cuts, its words, its graphics. All times are seconds of the finished video.
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import {
  resolveEdl,
  type ResolvedEdl,
  sourceToRecord,
  type TranscriptWords,
} from '../../../../shared/video/footage/resolve-edl.ts';
import type { MotionPeak } from '../measuring/motion.ts';

/** A shorter pause does not end a stretch of speech. */
const PAUSE_SEC = 0.6;

interface SpokenWord {
  t: number;
  e: number;
  text: string;
}

export interface SoundTimeline {
  durationSec: number;
  /** Where one piece follows another. */
  cuts: readonly number[];
  words: readonly SpokenWord[];
  speech: readonly (readonly [start: number, end: number])[];
  overlays: readonly { t: number; end: number; kind: string }[];
  /** Only when the picture was looked at. */
  motion?: readonly MotionPeak[];
}

/** Also when the edit shows no captions: its words tell when someone talks. */
function resolve(edl: EDL, words: TranscriptWords = {}): ResolvedEdl {
  return resolveEdl({ ...edl, captions: { ...edl.captions, enabled: true } }, words);
}

function speechOf(words: readonly SpokenWord[]): [number, number][] {
  const spans: [number, number][] = [];
  for (const { t, e } of words) {
    const span = spans.at(-1);
    if (span && t - span[1] < PAUSE_SEC) span[1] = Math.max(span[1], e);
    else spans.push([t, e]);
  }
  return spans;
}

export function timelineFromEdl(edl: EDL, words: TranscriptWords): SoundTimeline {
  const { segments, captions, overlays, durationMs } = resolve(edl, words);
  const spoken = captions
    .flatMap((cue) => cue.words)
    .map(({ text, s, e }) => ({ t: s / 1000, e: e / 1000, text }));
  return {
    durationSec: durationMs / 1000,
    cuts: segments.slice(1).map(({ recStartMs }) => recStartMs / 1000),
    words: spoken,
    speech: speechOf(spoken),
    overlays: overlays.map(({ t, startMs, endMs }) => ({ t: startMs / 1000, end: endMs / 1000, kind: t })),
  };
}

/** How much of the first source an edit plays: up to the end of its last piece. */
export function playedSeconds(edl: EDL): number {
  const [source] = edl.sources;
  const own = resolve(edl).segments.filter(({ sourceId }) => sourceId === source?.id);
  return Math.max(0, ...own.map(({ outMs }) => outMs)) / 1000;
}

/** Moves peaks from the first source's time to the video's. Those that were cut are gone. */
export function peaksInEdit(edl: EDL, peaks: readonly MotionPeak[]): MotionPeak[] {
  const { segments } = resolve(edl);
  const sourceId = edl.sources[0]?.id ?? '';
  return peaks.flatMap(({ t, strength }) => {
    const recordMs = sourceToRecord(segments, sourceId, t * 1000);
    return recordMs === undefined ? [] : [{ t: recordMs / 1000, strength }];
  });
}

export function speakingAt({ speech }: Pick<SoundTimeline, 'speech'>, t: number, margin = 0.15): boolean {
  return speech.some(([start, end]) => t >= start - margin && t <= end + margin);
}
