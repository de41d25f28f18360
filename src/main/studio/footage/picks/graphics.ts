// Where a graphic helps a recording: a number that is said, a title, a name.
import { asList, asRecord, isFiniteNumber, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import type { SlotValues } from '../../../../shared/video/scenes/slots.ts';
import { stamp } from '../../media/transcript/clock.ts';
import { findNumbers, numbersIn, sameNumber } from '../../video/facts/numbers.ts';
import { answerText, type FootageAskOptions } from '../describe/ask-footage.ts';
import { notableNumber } from '../describe/code-description.ts';
import type { FootageSegment } from '../words/align-words.ts';
import { judge, type Picks } from './judge.ts';

const MOST_GRAPHICS = 8;
const APART_MS = 15_000;
const LABEL_CHARS = 28;
const LABEL_WORDS = 4;

const PERCENTAGE = /%|٪|per ?cent|بالمائة|بالمية/i;
/** What stands between a number and what it counts. */
const SIGN = /^\s*(?:%|٪|per ?cent\b|بالمائة|بالمية)?[\s,.:;-]*/i;

export interface GraphicPick {
  /** The segment that it belongs to. */
  seg: number;
  t: 'stat_callout' | 'title_overlay' | 'lower_third';
  slots: SlotValues;
}

/** "3,000,000" of what was "3 million dollars" are dollars. */
function withoutScale(text: string): string {
  const one = '1 ';
  return text.slice(Math.max(0, (findNumbers(one + text)[0]?.end ?? 0) - one.length)).trim();
}

/** The number with its unit and its label, as long as they say together what was said. */
function statSlots({ value, ...given }: UnknownRecord, text: string): SlotValues | null {
  if (!isFiniteNumber(value)) return null;
  const isSaid = (number: number) => numbersIn(text).some((said) => sameNumber(number, said));
  let [suffix, label] = [answerText(given.suffix, 6), answerText(given.label, LABEL_CHARS)];
  const together = numbersIn(`${value}${suffix} ${label}`)[0] ?? value;
  if (!isSaid(together)) {
    if (!isSaid(value)) return null;
    [suffix, label] = [withoutScale(suffix), withoutScale(label)];
  }
  const prefix = answerText(given.prefix, 3);
  return { value, ...(prefix && { prefix }), ...(suffix && { suffix }), label: label || ' ' };
}

/** Only what the segment bears out. */
function slotsFor(
  { t, ...given }: UnknownRecord,
  segment: FootageSegment,
): Pick<GraphicPick, 't' | 'slots'> | null {
  if (t === 'stat_callout') {
    const slots = statSlots(given, segment.text);
    return slots && { t, slots };
  }
  if (t === 'title_overlay') {
    const [title, accent] = [answerText(given.title, 42), answerText(given.accent, 24)];
    return title ? { t, slots: { title, ...(accent && title.includes(accent) && { accent }) } } : null;
  }
  if (t === 'lower_third') {
    const [name, title] = [answerText(given.name, 28), answerText(given.title, 40)];
    return name ? { t, slots: { name, ...(title && { title }) } } : null;
  }
  return null;
}

/** Leaves out what follows another too closely. */
function spaced(picks: readonly GraphicPick[], segments: readonly FootageSegment[]): GraphicPick[] {
  let last = -Infinity;
  return picks.filter(({ seg }) => {
    const start = segments[seg]?.start ?? 0;
    if (start - last < APART_MS) return false;
    last = start;
    return true;
  });
}

/** The words after the number. */
function labelOf({ text, start }: FootageSegment, value: number): string {
  const end = findNumbers(text).find((number) => number.value === value)?.end ?? 0;
  const plain = text
    .slice(end)
    .replace(SIGN, '')
    .replace(/[.!?؟]+\s*$/, '');
  return splitWords(plain).slice(0, LABEL_WORDS).join(' ').slice(0, LABEL_CHARS) || stamp(start);
}

/** The numbers that are said. */
function codeGraphics(segments: readonly FootageSegment[]): GraphicPick[] {
  const picks = segments.flatMap((segment, seg): GraphicPick[] => {
    const value = notableNumber(segment.text);
    if (value === undefined) return [];
    const isShare = PERCENTAGE.test(segment.text);
    const slots: SlotValues = { value, ...(isShare && { suffix: '%' }), label: labelOf(segment, value) };
    return [{ seg, t: 'stat_callout', slots }];
  });
  return spaced(picks, segments).slice(0, MOST_GRAPHICS);
}

export async function pickGraphics(
  segments: readonly FootageSegment[],
  request: string,
  options: FootageAskOptions = {},
): Promise<Picks<GraphicPick>> {
  if (segments.length === 0) return { picks: [], by: 'code' };
  const answer = await judge('graphics', segments, request, options);
  const proposed = asList(answer?.graphics)
    .map(asRecord)
    .flatMap(({ line, ...given }) => {
      const seg = Math.round(Number(line)) - 1;
      const segment = segments[seg];
      const graphic = segment && slotsFor(given, segment);
      return graphic ? [{ seg, ...graphic }] : [];
    });
  const inOrder = proposed.slice(0, MOST_GRAPHICS).sort((one, other) => one.seg - other.seg);
  const picks = spaced(inOrder, segments);
  return picks.length > 0 ? { picks, by: 'model' } : { picks: codeGraphics(segments), by: 'code' };
}
