// The microphone also hears the loudspeakers. What the call said is not the user's.
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { Timeline } from './timeline.ts';

const STOP_WORDS = wordSet('the a an and to of is it that i you we so but');
/** How far apart the two may lie. */
const WINDOW_MS = 400;
const MIN_SHARE = 0.75;
const MIN_WORDS = 3;

function tellingWords(text: string): string[] {
  const words: readonly string[] = text.toLowerCase().match(/[\p{L}\p{N}']+/gu) ?? [];
  return words.filter((word) => !STOP_WORDS.has(word));
}

export function looksEchoed(micText: string, callText: string): boolean {
  const mic = tellingWords(micText);
  const call = tellingWords(callText);
  if (mic.length < MIN_WORDS || call.length < MIN_WORDS) return false;
  return mic.filter((word) => call.includes(word)).length / mic.length >= MIN_SHARE;
}

/** The transcript without them. `dropped` receives each. */
export function suppressEchoes(segments: readonly MeetSegment[], dropped?: MeetSegment[]): MeetSegment[] {
  const call = new Timeline(segments.filter(({ channel }) => channel === 'system'));
  return segments.filter((segment) => {
    if (segment.channel !== 'mic') return true;
    const near = call.overlapping(segment.start - WINDOW_MS, segment.end + WINDOW_MS);
    const echoed = near.some(({ text }) => looksEchoed(segment.text, text));
    if (echoed) dropped?.push(segment);
    return !echoed;
  });
}
