// Where a graphic helps a recording: a number that is said, a title, a name.
import { asList, asRecord, isFiniteNumber, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import type { SlotValues } from '../../../../shared/video/scenes/slots.ts';
import { stamp } from '../../media/transcript/clock.ts';
import { numbersIn, sameNumber } from '../../video/facts/numbers.ts';
import { answerText, type FootageAskOptions } from '../describe/ask-footage.ts';
import { notableNumber } from '../describe/code-description.ts';
import type { FootageSegment } from '../words/align-words.ts';
import { judge, type Picks } from './judge.ts';

const MOST_GRAPHICS = 8;
const APART_MS = 15_000;
const ANSWER_TOKENS = 600;
const LABEL_CHARS = 28;
const LABEL_WORDS = 4;

const PERCENTAGE = /%|٪|per ?cent|بالمائة|بالمية/i;
/** The first number of a text, up to what it counts. */
const FIRST_NUMBER = /\d[\d.,]*\s*(?:%|percent|per cent)?/i;

export interface GraphicPick {
  /** The segment that it belongs to. */
  seg: number;
  t: 'stat_callout' | 'title_overlay' | 'lower_third';
  slots: SlotValues;
}

/** Only what the segment bears out. */
function slotsFor(
  { t, ...given }: UnknownRecord,
  segment: FootageSegment,
): Pick<GraphicPick, 't' | 'slots'> | null {
  if (t === 'stat_callout') {
    const { value } = given;
    if (!isFiniteNumber(value) || !numbersIn(segment.text).some((said) => sameNumber(value, said)))
      return null;
    const [prefix, suffix] = [answerText(given.prefix, 3), answerText(given.suffix, 6)];
    const label = answerText(given.label, LABEL_CHARS) || ' ';
    return { t, slots: { value, ...(prefix && { prefix }), ...(suffix && { suffix }), label } };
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

function labelOf({ text, start }: FootageSegment): string {
  const folded = westernDigits(text);
  const number = FIRST_NUMBER.exec(folded);
  const after = number ? text.slice(number.index + number[0].length) : '';
  const plain = after.replace(/^[\s,.:;-]+/, '').replace(/[.!?؟]+\s*$/, '');
  return splitWords(plain).slice(0, LABEL_WORDS).join(' ').slice(0, LABEL_CHARS) || stamp(start);
}

/** The numbers that are said. */
function codeGraphics(segments: readonly FootageSegment[]): GraphicPick[] {
  const picks = segments.flatMap((segment, seg): GraphicPick[] => {
    const value = notableNumber(segment.text);
    if (value === undefined) return [];
    const isShare = PERCENTAGE.test(segment.text);
    const slots: SlotValues = { value, ...(isShare && { suffix: '%' }), label: labelOf(segment) };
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
  const answer = await judge({ task: 'graphics', maxTokens: ANSWER_TOKENS }, segments, request, options);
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
