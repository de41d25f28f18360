// Keeps the segments of a transcription that are speech, and says why each of the others was dropped.
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { splitFragments } from './fragments.ts';
import { collapseLoops } from './loops.ts';
import { isOnlyNumbers } from './numbers.ts';
import {
  certainly,
  LIMITS,
  scoresOf,
  secondsOf,
  type Segment,
  type SegmentScores,
  type SegmentVerdict,
  verdict,
} from './segment-verdict.ts';

export const UNCLEAR_MARKER = "[couldn't catch that]";
const FRAGMENTS_WHY = 'list fragments on a guessed segment';
export const REPORT_LINE_BREAK = `\n${' '.repeat(9)}`;

export interface DroppedSegment extends SegmentVerdict {
  text: string;
  scores: SegmentScores;
}

type Drop = (text: string, judged: SegmentVerdict) => void;

function lowerCaseWords(text: string): string[] {
  return text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
}

/** Only the very same words are a loop: people say sentences that are alike, and come back to one that they have said. */
function repeatsSegmentBefore(text: string, before = ''): boolean {
  const words = lowerCaseWords(text);
  return words.length > 0 && !isOnlyNumbers(words) && lowerCaseWords(before).join(' ') === words.join(' ');
}

/** The segment's text without what is surely noise. Empty when that is all of it. */
function withoutNoise(segment: Segment, drop: Drop): string {
  const text = segment.text.trim();
  const seconds = secondsOf(segment);
  const { logprob } = scoresOf(segment);
  if (!text || logprob >= LIMITS.logprob) return text;

  if (logprob <= LIMITS.tailLogprob && seconds > 0 && seconds <= LIMITS.tailSeconds) {
    const scores = `logprob ${logprob.toFixed(2)} over ${seconds.toFixed(1)}s`;
    drop(text, certainly(`too short and too unsure to be speech (${scores})`));
    return '';
  }
  const { text: rest, removed, share } = splitFragments(text);
  if (removed.length === 0) return text;
  const whole = share > LIMITS.fragmentDropShare || !rest;
  const why = `${FRAGMENTS_WHY} (${removed.length} of ${splitWords(text).length} tokens)`;
  drop(whole ? text : removed.join(' '), certainly(why));
  return whole ? '' : rest;
}

export function keepConfidentSpeech(segments: readonly Segment[] = []): {
  text: string;
  dropped: DroppedSegment[];
} {
  const kept: string[] = [];
  const unjudged: string[] = [];
  const dropped: DroppedSegment[] = [];

  for (const segment of segments) {
    const drop: Drop = (text, judged) => void dropped.push({ text, ...judged, scores: scoresOf(segment) });
    const text = withoutNoise(segment, drop);
    if (!text) continue;
    unjudged.push(text);
    const judged =
      verdict({ ...segment, text }) ??
      (repeatsSegmentBefore(text, kept.at(-1)) ? certainly('the same words as the segment before it') : null);
    if (judged) {
      drop(text, judged);
      if (judged.marked && kept.at(-1) !== UNCLEAR_MARKER) kept.push(UNCLEAR_MARKER);
      continue;
    }
    const collapsed = collapseLoops(text);
    if (collapsed.removed)
      drop(collapsed.removed, certainly('a phrase repeated over and over inside one segment'));
    kept.push(collapsed.text);
  }

  // A doubtful reading of the whole clip serves the user better than markers alone.
  if (kept.every((text) => text === UNCLEAR_MARKER) && dropped.some(({ certain }) => !certain)) {
    return { text: unjudged.join(' '), dropped: dropped.filter(({ why }) => why.startsWith(FRAGMENTS_WHY)) };
  }
  return { text: collapseSpaces(kept.join(' ')), dropped };
}

function describeSegment(segment: Segment, index: number): string {
  const { start = 0, end = 0 } = segment;
  const { noSpeech, logprob, ratio } = scoresOf(segment);
  const scores = `no_speech=${noSpeech.toFixed(3)} logprob=${logprob.toFixed(3)} ratio=${ratio.toFixed(2)}`;
  return `#${index} ${start.toFixed(1)}-${end.toFixed(1)}s ${scores} [${verdict(segment)?.why ?? 'kept'}] ${segment.text.trim().length} chars`;
}

export function describeSegments(segments: readonly Segment[] = []): string {
  return segments.map(describeSegment).join(REPORT_LINE_BREAK) || 'no segments in the response';
}

export function describeDropped(dropped: readonly DroppedSegment[]): string {
  return dropped.map(({ text, why }) => `${text.length} chars: ${why}`).join(', ');
}
