// Writes "number one, sand, number two, gravel" as a numbered list, and so «نقطتين أولا لبن ثانيا بيض».
import { anySpelling } from '../../../../shared/language/arabic.ts';
import { UNITS } from '../../../../shared/language/english-numbers.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { trimEndOf, wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';

/** The recogniser may write "number 1". */
const ENGLISH = UNITS.slice(1, 11).map((unit, at) => `number (?:${unit}|${at + 1})`);
const ARABIC = splitWords('أولا ثانيا ثالثا رابعا خامسا سادسا سابعا ثامنا تاسعا عاشرا');
/** "Number one, the price. Number two, the date." may be two answers, unless they were said to be lines. */
const FEWEST_ITEMS = 3;
const SAID_BREAK = /[\s,.،]*(?:new line|line break|new paragraph|سطر جديد|فقرة جديدة)[\s,.،]*$/i;

const END_OF_ITEM = /[\s.,:;،؛]/;
const SENTENCE_WITHIN = /[.!?؟]\s+\S/;
const COLON = /(?:[\s,،]*(?:colon|نقطتين|نقطتان)|:)[\s,،]*$/i;

interface Marker {
  start: number;
  end: number;
}

/** The markers from the first on, as far as they count up. */
function markersOf(text: string, names: readonly string[]): Marker[] {
  const markers: Marker[] = [];
  for (const name of names) {
    const pattern = new RegExp(
      String.raw`(?<!\p{L})${anySpelling(name).replace(' ', String.raw`\s+`)}(?!\p{L})[,:،]?\s+`,
      'giu',
    );
    pattern.lastIndex = markers.at(-1)?.end ?? 0;
    const found = pattern.exec(text);
    if (!found) break;
    markers.push({ start: found.index, end: found.index + found[0].length });
  }
  return markers;
}

/** Not "she is number one in tennis and number two in golf". */
function countsItems(text: string, markers: readonly Marker[]): boolean {
  return markers.every(
    ({ start, end }) =>
      !hasClass(wordBefore(text, start), CLASS.AUX | CLASS.PREP | CLASS.DET | CLASS.CONJ) &&
      !hasClass(wordAfter(text, end), CLASS.AUX | CLASS.PREP),
  );
}

export function applyNumberedList(text: string): string {
  const english = markersOf(text, ENGLISH);
  const arabic = english.length > 0 ? [] : markersOf(text, ARABIC);
  const markers = english.length > 0 ? english : arabic;
  const [first] = markers;
  const areLines = markers.slice(1).every(({ start }) => SAID_BREAK.test(text.slice(0, start)));
  if (!first || markers.length < (areLines ? 2 : FEWEST_ITEMS)) return text;
  const before = text.slice(0, first.start).replace(SAID_BREAK, '');
  if (english.length > 0 ? !countsItems(text, markers) : !COLON.test(before)) return text;

  const items = markers.map(({ end }, at) => text.slice(end, markers[at + 1]?.start).replace(SAID_BREAK, ''));
  // What follows the list would become part of its last item.
  if (items.some((item) => !item.trim()) || SENTENCE_WITHIN.test(items.at(-1) ?? '')) return text;
  const lines = items.map((item, at) => `${at + 1}. ${trimEndOf(item, END_OF_ITEM)}`);
  const lead = trimEndOf(before.replace(COLON, ':'), /[\s,،]/);
  const opening = lead && !/[.:!?؟]$/.test(lead) ? `${lead}:` : lead;
  return [opening, ...lines].join('\n');
}
