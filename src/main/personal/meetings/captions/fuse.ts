// Lays Google Meet's captions over the transcript: they name its speakers, and add what the recording did not hear.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { foldLetters } from '../../../../shared/language/arabic.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { Timeline } from '../speakers/timeline.ts';
import type { CaptionLine } from './caption-lines.ts';

const MATCH_WINDOW_MS = 4000;
const MIN_SHARE = 0.5;
const MIN_LEAD = 0.2;
const MIN_ADDED_MS = 1000;
const CAPTION_CONFIDENCE = 0.95;
const VOICE_CONFIDENCE = 0.8;
/** A speaker who is as sure as this is not renamed through the voice. */
const FIRM_SPEAKER = 0.9;
const VOICE_AGREEMENT = { lines: 2, share: 0.7 };

export interface FusedCaptions {
  /** By start. */
  segments: MeetSegment[];
  /** Lines that a caption named, itself or through the voice. */
  named: number;
  /** Lines that only the captions had. */
  added: number;
}

/** Two writings of one word compare equal. */
export function captionWords(text: string): string[] {
  return splitWords(foldLetters(text.toLowerCase()).replace(/[^\p{L}\p{N}\s']/gu, ' '));
}

/** How often each word stands in a text, and how many there are. */
interface WordCounts {
  counts: ReadonlyMap<string, number>;
  total: number;
}

function countsOf(words: readonly string[]): WordCounts {
  const counts = new Map<string, number>();
  for (const word of words) counts.set(word, (counts.get(word) ?? 0) + 1);
  return { counts, total: words.length };
}

/** How much of the first text is in the second. Each word there counts once. */
function shareIn({ counts, total }: WordCounts, others: WordCounts): number {
  if (total === 0) return 0;
  let shared = 0;
  for (const [word, count] of counts) shared += Math.min(count, others.counts.get(word) ?? 0);
  return shared / total;
}

/** The live transcript compares the same texts again and again. */
const foldedTexts = new Map<string, WordCounts>();
const MOST_FOLDED = 10_000;

function wordsOf({ text }: { text: string }): WordCounts {
  const known = foldedTexts.get(text);
  if (known) return known;
  const words = countsOf(captionWords(text));
  setKeepingLast(foldedTexts, text, words, MOST_FOLDED);
  return words;
}

type Naming = Pick<MeetSegment, 'speaker' | 'personId'>;

function namesBy(roster: readonly RosterPerson[]): (name: string) => Naming {
  const people = new Map<string, RosterPerson>();
  for (const person of roster.filter(({ source }) => source !== 'mic')) {
    for (const name of [person.name, ...person.aliases]) {
      const key = nameKey(name);
      if (!people.has(key)) people.set(key, person);
    }
  }
  return (name) => {
    const person = people.get(nameKey(name));
    return { speaker: person?.name ?? name, personId: person?.personId ?? null };
  };
}

/** The speaker whose captions hold the line's words, when one clearly does. */
function captionSpeaker(segment: MeetSegment, lines: Timeline<CaptionLine>): string | null {
  const words = wordsOf(segment);
  if (words.total === 0) return null;
  const shares = new Map<string, { name: string; share: number }>();
  for (const line of lines.overlapping(segment.start - MATCH_WINDOW_MS, segment.end + MATCH_WINDOW_MS)) {
    const share = shareIn(words, wordsOf(line));
    if (share === 0) continue;
    const key = nameKey(line.speaker);
    const known = shares.get(key);
    shares.set(key, { name: known?.name ?? line.speaker, share: Math.max(share, known?.share ?? 0) });
  }
  const [best, second] = [...shares.values()].sort((one, other) => other.share - one.share);
  if (!best || best.share < (words.total === 1 ? 1 : MIN_SHARE)) return null;
  return best.share - (second?.share ?? 0) >= MIN_LEAD ? best.name : null;
}

/** The voices whose lines the captions agree on, each with its name. */
function namedVoices(named: ReadonlyMap<MeetSegment, string>): Map<string, string> {
  const votes = new Map<string, Map<string, number>>();
  for (const [{ voice }, name] of named) {
    if (voice === undefined) continue;
    const names = votes.get(voice) ?? new Map<string, number>();
    votes.set(voice, names.set(name, (names.get(name) ?? 0) + 1));
  }
  const agreed = new Map<string, string>();
  for (const [voice, names] of votes) {
    const counts = [...names];
    const total = counts.reduce((before, [, count]) => before + count, 0);
    const [name, most] = counts.sort((one, other) => other[1] - one[1])[0] ?? ['', 0];
    if (total >= VOICE_AGREEMENT.lines && most / total >= VOICE_AGREEMENT.share) agreed.set(voice, name);
  }
  return agreed;
}

function isHeardInCall({ channel, from }: MeetSegment): boolean {
  return channel === 'system' && from !== 'meet-captions';
}

export function fuseCaptions(
  segments: readonly MeetSegment[],
  captions: readonly CaptionLine[],
  { roster }: { roster: readonly RosterPerson[] },
): FusedCaptions {
  const lines = captions
    .filter(({ self, text }) => !self && text.trim())
    .sort((one, other) => one.start - other.start);
  if (lines.length === 0) return { segments: [...segments], named: 0, added: 0 };

  const timeline = new Timeline(lines);
  const namingOf = namesBy(roster);
  const heard = segments.filter(isHeardInCall);
  const byCaption = new Map<MeetSegment, string>();
  for (const segment of heard) {
    const name = captionSpeaker(segment, timeline);
    if (name !== null) byCaption.set(segment, name);
  }
  const voices = namedVoices(byCaption);

  let named = 0;
  function nameSegment(segment: MeetSegment): MeetSegment {
    const caption = byCaption.get(segment);
    const name = caption ?? (isHeardInCall(segment) && voices.get(segment.voice ?? ''));
    if (!name) return segment;
    const settled = segment.speakerConfidence >= FIRM_SPEAKER || nameKey(segment.speaker) === nameKey(name);
    if (caption === undefined && settled) return segment;
    named++;
    const speakerConfidence = caption === undefined ? VOICE_CONFIDENCE : CAPTION_CONFIDENCE;
    return { ...segment, ...namingOf(name), speakerConfidence };
  }

  const recording = new Timeline(heard);
  const added = lines
    .filter(({ start, end }) => recording.overlapping(start, end).length === 0)
    .map((line): MeetSegment => ({
      id: `cap-${line.id}`,
      start: line.start,
      end: Math.max(line.end, line.start + MIN_ADDED_MS),
      channel: 'system',
      ...namingOf(line.speaker),
      speakerConfidence: CAPTION_CONFIDENCE,
      text: line.text,
      from: 'meet-captions',
    }));
  const all = [...segments.map(nameSegment), ...added].sort((one, other) => one.start - other.start);
  return { segments: all, named, added: added.length };
}
