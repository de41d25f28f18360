// Breaks spoken words into the lines that are shown, and spreads an edited line over its words.
import { splitWords } from '../../text/strings.ts';
import { isRtlLang } from '../../language/direction.ts';
import { captionSafeArea, captionTypeShare } from '../captions/safe-area.ts';

/** A longer pause between two words starts a new line. */
const CAPTION_MAX_GAP_MS = 700;
/** A line that is spoken for longer is broken: at a comma, or anywhere. */
const [MAX_TO_COMMA_MS, MAX_LINE_MS] = [3500, 5500];
/** How long a line stays once it has been spoken. */
const HOLD_MS = 600;
/** A line that is shown for less only flashes. */
const LEAST_LINE_MS = 300;
/** How bad it is to break a line without a comma, and after a short word. A break at its very end counts 1. */
const [TORN, LEFT_BEHIND] = [0.5, 0.3];
/** In letters. */
const SHORT_WORD = 3;

export const SENTENCE_END = /[.!?…؟。]["')\]]?$/;
const CLAUSE_END = /[,;:،؛]$/;

/** Times are in milliseconds. */
export interface TimedWord {
  text: string;
  s: number;
  e: number;
}

export interface CaptionCue<Word extends TimedWord = TimedWord> {
  startMs: number;
  endMs: number;
  /** With a line break before each further row that was given, as for a second language. */
  text: string;
  words: Word[];
  /** It says it in other words, such as those of another language, so none of them is being spoken. */
  isReworded?: boolean;
}

const lineText = (words: readonly TimedWord[]) => words.map(({ text }) => text).join(' ');

/** At its middle, but rather after a comma, and not after a short word, which mostly belongs to the next one. */
function bestBreak(words: readonly TimedWord[]): number {
  const whole = lineText(words).length;
  let [best, least, before] = [1, Infinity, 0];
  for (const [at, { text }] of words.slice(0, -1).entries()) {
    before += text.length + 1;
    const uneven = Math.abs(2 * before - whole) / whole;
    const torn = CLAUSE_END.test(text) ? 0 : TORN;
    const left = torn && text.length <= SHORT_WORD ? LEFT_BEHIND : 0;
    const cost = uneven + torn + left;
    if (cost < least) [best, least] = [at + 1, cost];
  }
  return best;
}

function linesOf<Word extends TimedWord>(words: readonly Word[], maxChars: number): Word[][] {
  const [first, last] = [words[0], words.at(-1)];
  if (!first || !last) return [];
  const hasRoom = lineText(words).length <= maxChars;
  const at = bestBreak(words);
  const maxMs = CLAUSE_END.test(words[at - 1]?.text ?? '') ? MAX_TO_COMMA_MS : MAX_LINE_MS;
  if ((hasRoom && last.e - first.s <= maxMs) || words.length === 1) return [[...words]];
  return [...linesOf(words.slice(0, at), maxChars), ...linesOf(words.slice(at), maxChars)];
}

/** What is said between two pauses, and no more than a sentence. */
function phrasesOf<Word extends TimedWord>(words: readonly Word[]): Word[][] {
  const phrases: Word[][] = [];
  for (const word of words.filter(({ text }) => text !== '')) {
    const phrase = phrases.at(-1);
    const last = phrase?.at(-1);
    const isNext = !last || SENTENCE_END.test(last.text) || word.s - last.e > CAPTION_MAX_GAP_MS;
    if (isNext) phrases.push([word]);
    else phrase?.push(word);
  }
  return phrases;
}

/** The words are in time order. */
export function breakCaptionLines<Word extends TimedWord>(
  words: readonly Word[],
  maxChars: number,
): CaptionCue<Word>[] {
  const lines = phrasesOf(words).flatMap((phrase) => linesOf(phrase, maxChars));
  const cues = lines.flatMap((line) => {
    const [first, last] = [line[0], line.at(-1)];
    return first && last ? [{ startMs: first.s, endMs: last.e, text: lineText(line), words: line }] : [];
  });
  for (const [at, cue] of cues.entries()) {
    const next = cues[at + 1];
    cue.endMs = Math.max(cue.endMs, Math.min(cue.endMs + HOLD_MS, next?.startMs ?? Infinity));
    if (!next || cue.endMs - cue.startMs >= LEAST_LINE_MS) continue;
    // The next line waits until this one could be read.
    cue.endMs = Math.min(cue.startMs + LEAST_LINE_MS, next.endMs);
    next.startMs = Math.max(next.startMs, cue.endMs);
  }
  return cues;
}

/** Two rows, of which a line that is made of what is said fills one and a half. */
const TWO_ROWS = 4 / 3;

/** How many characters two rows have room for. */
export const captionRoom = (unitChars: number) => Math.floor(TWO_ROWS * unitChars);

/** A line that was written anew may need more than two rows. Its parts then follow each other in its time. */
export function withinTwoRows<Word extends TimedWord>(
  cue: CaptionCue<Word>,
  unitChars: number,
): CaptionCue<Word>[] {
  const { startMs, endMs, text } = cue;
  const room = captionRoom(unitChars);
  // Rows that were given are seen together.
  if (text.length <= room || text.includes('\n')) return [cue];
  const timeAt = (letters: number) => startMs + ((endMs - startMs) * letters) / text.length;
  let letters = 0;
  const words = cue.words.flatMap((word) =>
    splitWords(word.text).map((part) => {
      const s = timeAt(letters);
      letters += part.length + 1;
      return { ...word, text: part, s, e: Math.min(endMs, timeAt(letters)) };
    }),
  );
  const parts = Math.ceil(text.length / room);
  const groups = Map.groupBy(words, ({ s }) => Math.floor(((s - startMs) * parts) / (endMs - startMs)));
  return Array.from(groups.values(), (group) => ({
    ...cue,
    startMs: group[0]?.s ?? startMs,
    endMs: group.at(-1)?.e ?? endMs,
    text: lineText(group),
    words: group,
  }));
}

const lettersOf = (text: string) => text.toLowerCase().replaceAll(/[^\p{L}\p{N}]/gu, '');

/** Whether a line has other words than were said, or more than them. A corrected one keeps at least half of them. */
export function isReworded(said: string, written: string): boolean {
  if (written.includes('\n')) return true;
  const words = splitWords(said).map(lettersOf);
  const kept = new Set(splitWords(written).map(lettersOf));
  return 2 * words.filter((word) => kept.has(word)).length < words.length;
}

/** How many of the words that a line began with now end the line before it. */
export function movedWords(before: string, said: string, written: string): number {
  const [end, own, left] = [before, said, written].map((text) => splitWords(text).map(lettersOf));
  const isMoved = (count: number) => {
    const words = own?.slice(0, count).join(' ');
    return end?.slice(-count).join(' ') === words && left?.slice(0, count).join(' ') !== words;
  };
  return (own?.findLastIndex((_, at) => isMoved(at + 1)) ?? -1) + 1;
}

/** The new text of each word of an edited line. Words may be left without any. */
export function lineEditToWords(ids: readonly string[], text: string): Map<string, string> {
  const parts = text.match(/\S+\n?/g) ?? [];
  const from = (at: number) =>
    parts.length === ids.length ? at : Math.round((at * parts.length) / ids.length);
  return new Map(ids.map((id, at) => [id, parts.slice(from(at), from(at + 1)).join(' ')]));
}

/** How many characters a caption may have: about a line and a half of the frame. */
export function captionUnitChars(width: number, height: number, lang: string, scale = 1): number {
  const share = captionTypeShare({ width, height });
  const size = Math.max(8, Math.round(Math.min(width, height) * share * scale));
  const { left, right } = captionSafeArea(width, height);
  const perLine = Math.floor((width - left - right) / (size * (isRtlLang(lang) ? 0.5 : 0.6)));
  return Math.max(14, Math.round(1.5 * Math.max(12, perLine)));
}
