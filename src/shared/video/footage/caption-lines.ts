// Breaks spoken words into the lines that are shown, and spreads an edited line over its words.
import { splitWords } from '../../text/strings.ts';
import { isRtlLang } from '../../language/direction.ts';
import { captionSafeArea, captionTypeShare } from '../captions/safe-area.ts';

/** A longer pause between two words starts a new line. */
const CAPTION_MAX_GAP_MS = 700;
const MAX_LINE_MS = 3200;
/** How long a line stays once it has been spoken. */
const HOLD_MS = 600;
/** A line that is shown for less only flashes. */
const LEAST_LINE_MS = 300;
/** A word this soon after a line is no line of its own. */
const LONE_WORD_MS = 300;
/** A comma ends a line that is as full as this. */
const COMMA_SHARE = 0.45;

export const SENTENCE_END = /[.!?…؟。]["')\]]?$/;
const CLAUSE_END = /[,;:،؛]$/;
const FINAL_MARK = /[.!?…؟]$/;

/** Times are in milliseconds. */
export interface TimedWord {
  text: string;
  s: number;
  e: number;
}

export interface CaptionCue<Word extends TimedWord = TimedWord> {
  startMs: number;
  endMs: number;
  text: string;
  words: Word[];
  /** It says it in other words, such as those of another language, so none of them is being spoken. */
  isReworded?: boolean;
}

const lineText = (words: readonly TimedWord[]) => words.map(({ text }) => text).join(' ');

function splitLines<Word extends TimedWord>(words: readonly Word[], maxChars: number): Word[][] {
  const lines: Word[][] = [];
  let line: Word[] = [];
  for (const word of words.filter(({ text }) => text !== '')) {
    const [first, last] = [line[0], line.at(-1)];
    const isNext =
      first !== undefined &&
      last !== undefined &&
      (word.s - last.e > CAPTION_MAX_GAP_MS ||
        lineText([...line, word]).length > maxChars ||
        word.e - first.s > MAX_LINE_MS);
    if (line.length === 0 || isNext) lines.push((line = []));
    line.push(word);
    const isFull = lineText(line).length >= COMMA_SHARE * maxChars;
    if (SENTENCE_END.test(word.text) || (isFull && CLAUSE_END.test(word.text))) line = [];
  }
  return lines;
}

/** As many words of both lines in each as make them about equally long. */
function balanced<Word extends TimedWord>(words: readonly Word[]): [Word[], Word[]] {
  const half = lineText(words).length / 2;
  const at = words.findIndex((_, index) => lineText(words.slice(0, index + 1)).length >= half);
  return [words.slice(0, at + 1), words.slice(at + 1)];
}

/** A word that is left over goes to the line before it, or takes some of its words where that has no room. */
function joinLoneWords<Word extends TimedWord>(lines: Word[][], maxChars: number): Word[][] {
  const joined = [...lines];
  for (let at = joined.length - 1; at > 0; at--) {
    const [line = [], before = []] = [joined[at], joined[at - 1]];
    const [word] = line;
    const last = before.at(-1);
    if (!word || !last || line.length !== 1) continue;
    const together = [...before, word];
    const isClose = word.s - last.e < LONE_WORD_MS && !FINAL_MARK.test(last.text);
    if (!isClose) continue;
    if (lineText(together).length <= maxChars) joined.splice(at - 1, 2, together);
    else if (before.length > 2) joined.splice(at - 1, 2, ...balanced(together));
  }
  return joined;
}

/** The words are in time order. */
export function breakCaptionLines<Word extends TimedWord>(
  words: readonly Word[],
  maxChars: number,
): CaptionCue<Word>[] {
  const cues = joinLoneWords(splitLines(words, maxChars), maxChars).flatMap((line) => {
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
  if (text.length <= room) return [cue];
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

/** Whether a line has other words than were said. A corrected one keeps at least half of them. */
export function isReworded(said: string, written: string): boolean {
  const words = splitWords(said).map(lettersOf);
  const kept = new Set(splitWords(written).map(lettersOf));
  return 2 * words.filter((word) => kept.has(word)).length < words.length;
}

/** The new text of each word of an edited line. Words may be left without any. */
export function lineEditToWords(ids: readonly string[], text: string): Map<string, string> {
  const parts = splitWords(text);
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
