// Cuts a stream into segments at pauses, with a least amount of speech in each and a limit on their length.
import { asNumber } from '../basics/records.ts';
import { positiveOr } from './levels.ts';

export const SPEECH_LEVEL = 0.012;
/** Speech that has begun goes on down to this level. */
const HOLD_LEVEL = 0.6 * SPEECH_LEVEL;

/** `overlapMs` is for the caller to keep between segments. */
const SEGMENT_DEFAULTS = { silenceMs: 350, maxMs: 12_000, minMs: 1200, overlapMs: 200 };

interface SegmentTimes {
  speechMs: number;
  silenceMs: number;
  segmentMs: number;
}

interface Verdict {
  cut: null | 'silence' | 'hard';
  reason: string;
}

/** @public Nothing calls it yet */
export function createSegmenter(options: { silenceMs?: number; minMs?: number; maxMs?: number } = {}) {
  const pauseMs = positiveOr(options.silenceMs, SEGMENT_DEFAULTS.silenceMs);
  const minMs = positiveOr(options.minMs, SEGMENT_DEFAULTS.minMs);
  const maxMs = Math.max(positiveOr(options.maxMs, SEGMENT_DEFAULTS.maxMs), 2 * pauseMs);
  let segment: { startedAt: number; lastSpeechAt: number; speechMs: number } | undefined;
  let lastReadingAt = 0;
  let speaking = false;

  function reset(): void {
    segment = undefined;
    speaking = false;
  }

  function judge({ speechMs, silenceMs, segmentMs }: SegmentTimes): Verdict {
    const paused = !speaking && silenceMs >= pauseMs;
    if (paused && speechMs >= minMs) {
      return { cut: 'silence', reason: `cut on a ${silenceMs}ms pause after ${speechMs}ms of speech` };
    }
    if (segmentMs >= maxMs) return { cut: 'hard', reason: `hard cut at ${segmentMs}ms — no pause to cut at` };
    if (speaking) return { cut: null, reason: `speaking, ${segmentMs}ms into the segment` };
    const reason = paused
      ? `holding: the pause is long enough but the segment has only ${speechMs}ms of speech, under the ${minMs}ms worth sending`
      : `pausing, ${silenceMs}ms of the ${pauseMs}ms that would end the segment`;
    return { cut: null, reason };
  }

  function feed(level: number, time: number): Verdict & SegmentTimes {
    const now = asNumber(time);
    speaking = asNumber(level) >= (speaking ? HOLD_LEVEL : SPEECH_LEVEL);
    if (speaking) {
      const speechMs = segment ? segment.speechMs + now - lastReadingAt : 0;
      segment = { startedAt: segment?.startedAt ?? now, lastSpeechAt: now, speechMs };
    }
    lastReadingAt = now;
    if (!segment) {
      const reason = 'nothing said yet, so there is nothing to cut';
      return { cut: null, reason, speechMs: 0, silenceMs: 0, segmentMs: 0 };
    }
    const times = {
      speechMs: Math.round(segment.speechMs),
      silenceMs: Math.round(now - segment.lastSpeechAt),
      segmentMs: Math.round(now - segment.startedAt),
    };
    const verdict = judge(times);
    if (verdict.cut) reset();
    return { ...verdict, ...times };
  }

  return { feed, reset };
}
