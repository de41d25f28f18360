// What the rest of a meeting asks of a transcript with speakers: its turns, its length, and who is still unnamed.
import { sum } from '../../../../shared/basics/numbers.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

const MIN_WRAP_WORDS = 120;
/** The largest pause inside one turn. */
const TURN_GAP_MS = 20_000;

export interface SpeakerTurn {
  speaker: string;
  personId: string | null;
  /** The lowest of its lines. */
  confidence: number;
  start: number;
  end: number;
  segments: MeetSegment[];
  text: string;
}

export interface UnnamedSpeaker {
  /** "Speaker N". */
  label: string;
  segmentIds: string[];
  words: number;
  /** How surely the call named them. */
  bestConfidence: number;
}

function wordsIn({ text }: MeetSegment): number {
  return splitWords(text).length;
}

export function transcriptWords(segments: readonly MeetSegment[]): number {
  return sum(segments.map(wordsIn));
}

/** Most words first. */
export function unnamedSpeakers(segments: readonly MeetSegment[]): UnnamedSpeaker[] {
  const byLabel = new Map<string, UnnamedSpeaker>();
  for (const segment of segments) {
    const { id, speaker, personId, speakerConfidence, voice } = segment;
    if (personId || !/^Speaker \d+$/.test(speaker)) continue;
    const known = byLabel.get(speaker);
    byLabel.set(speaker, {
      label: speaker,
      segmentIds: [...(known?.segmentIds ?? []), id],
      words: (known?.words ?? 0) + wordsIn(segment),
      // Where voices were told apart, it says how surely this is the same one.
      bestConfidence: Math.max(known?.bestConfidence ?? 0, voice ? 0 : speakerConfidence),
    });
  }
  return [...byLabel.values()].sort((one, other) => other.words - one.words);
}

export function speakerQuestionText({ label, bestConfidence }: UnnamedSpeaker): Said {
  return bestConfidence > 0
    ? said('Who was {name}? The call named a voice there but not clearly enough to be sure.', { name: label })
    : said('Who was {name}? Dorvane could not tell who was speaking, so their words are unattributed.', {
        name: label,
      });
}

export function tooShortToWrap(
  segments: readonly MeetSegment[],
  minWords = MIN_WRAP_WORDS,
): { tooShort: boolean; words: number; message: Said } {
  const words = transcriptWords(segments);
  const message =
    words === 1
      ? said('This meeting was too short to summarise — 1 word was recorded.')
      : said('This meeting was too short to summarise — {count} words were recorded.', { count: words });
  return { tooShort: words < minWords, words, message };
}

export function groupTurns(segments: readonly MeetSegment[]): SpeakerTurn[] {
  const turns: SpeakerTurn[] = [];
  for (const segment of segments.toSorted((one, other) => one.start - other.start)) {
    const { speaker, personId, speakerConfidence, start, end, text } = segment;
    const last = turns.at(-1);
    if (last?.speaker === speaker && start - last.end <= TURN_GAP_MS) {
      last.segments.push(segment);
      last.end = Math.max(last.end, end);
      last.text = `${last.text} ${text}`.trim();
      last.confidence = Math.min(last.confidence, speakerConfidence);
    } else {
      turns.push({ speaker, personId, confidence: speakerConfidence, start, end, segments: [segment], text });
    }
  }
  return turns;
}
