// Files Google Meet's live captions on the meeting's clock.
import { asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { CaptionEntry } from '../calls/helper-page.ts';

/** Captions lag the voice. */
const CAPTION_LEAD_MS = 1500;
const CAPTION_TAIL_MS = 700;
const MIN_LINE_MS = 500;
const MAX_CAPTION_LINES = 6000;
const MAX_TEXT_CHARS = 4000;
const MAX_SPEAKER_CHARS = 120;

export interface CaptionLine {
  id: string;
  speaker: string;
  /** The user's own line. */
  self: boolean;
  text: string;
  start: number;
  end: number;
}

/** By id, in the order of first filing. */
export type CaptionMap = Map<string, CaptionLine>;

function lineOf(entry: CaptionEntry, clockZero: number): CaptionLine | null {
  const text = cutText(collapseSpaces(asString(entry.text)), MAX_TEXT_CHARS);
  const speaker = cutText(collapseSpaces(asString(entry.speaker)), MAX_SPEAKER_CHARS);
  if (!text || !speaker || !isFiniteNumber(entry.first)) return null;
  const last = isFiniteNumber(entry.last) ? entry.last : entry.first;
  // It was over before the recording began.
  if (last < clockZero) return null;
  const start = Math.max(0, entry.first - clockZero - CAPTION_LEAD_MS);
  return {
    id: String(entry.id),
    speaker,
    self: entry.self || speaker.toLowerCase() === 'you',
    text,
    start,
    end: Math.max(start + MIN_LINE_MS, last - clockZero + CAPTION_TAIL_MS),
  };
}

/** Answers how many lines were added or changed. */
export function upsertCaptions(
  captions: CaptionMap,
  entries: readonly CaptionEntry[],
  clockZero: number,
): number {
  let changed = 0;
  for (const entry of entries) {
    const line = lineOf(entry, clockZero);
    if (!line) continue;
    const filed = captions.get(line.id);
    if (filed?.text === line.text && filed.end === line.end) continue;
    captions.set(line.id, line);
    changed++;
  }
  const tooMany = Math.max(0, captions.size - MAX_CAPTION_LINES);
  for (const id of [...captions.keys()].slice(0, tooMany)) captions.delete(id);
  return changed;
}
