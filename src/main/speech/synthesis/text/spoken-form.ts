// A text as it is spoken: without its Markdown marks, with addresses said by their host, and numbers and signs in
// words. No pattern reads the same stretch twice, however hostile the text is.
import { hasLetterOrDigit } from '../../../../shared/text/letters.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { speakNumbers } from '../numbers/speak-numbers.ts';

const LABEL = String.raw`\[([^[\]]*)\]`;
/** With one pair of parentheses inside, as encyclopaedias have them. */
const TARGET = String.raw`\((?:[^()]|\([^()]*\))*\)`;
const PICTURE = new RegExp(`!${LABEL}${TARGET}`, 'g');
const LINK = new RegExp(LABEL + TARGET, 'g');
const REFERENCE_LINK = new RegExp(String.raw`\[([^[\]]+)\]\[[^[\]]*\]`, 'g');

/** Markdown links as their words. */
export function linksAsWords(text: string): string {
  return text.replace(PICTURE, '$1').replace(LINK, '$1').replace(REFERENCE_LINK, '$1');
}

/** Web addresses as their hosts. A mark that ends the sentence stays. */
export function addressesAsHosts(text: string): string {
  return text.replaceAll(/https?:\/\/(?:www\.)?([^/\s]*)(\S*)/gi, (_address, host: string, rest: string) => {
    const mark = /[.,;:!?]$/.exec(rest)?.[0] ?? '';
    return host + mark;
  });
}

const PICTOGRAPHS = /\p{Extended_Pictographic}|\p{Emoji_Presentation}|\u200D|\u20E3|\uFE0F/gu;

export function withoutEmoji(text: string): string {
  return text.replace(PICTOGRAPHS, ' ');
}

/** The line under a table's head. */
const TABLE_RULE = /^(?:[ \t]*\|)?[ \t]*:?-{2,}:?(?:[ \t]*\|[ \t]*:?-{2,}:?)+[ \t]*(?:\|[ \t]*)?$/gm;

function withSingleCommas(text: string): string {
  return collapseSpaces(text.replaceAll(/,(?:\s*,)+/g, ',')).replace(/^[, ]+|(?<![, ])[, ]+$/g, '');
}

/** The cells of a table one after another, with commas between them. */
export function tablesAsWords(text: string): string {
  return text.includes('|')
    ? withSingleCommas(text.replace(TABLE_RULE, ' ').replaceAll(/ ?\|/g, ', '))
    : text;
}

type Marks = readonly (readonly [RegExp, string])[];

/** The marks that mean nothing once a paragraph's lines are joined: nobody could tell where such a line ended. */
const MARKED_LINES: Marks = [
  [/^[ \t]*>[ \t]?/gm, ''],
  // A fence around code.
  [/^[ \t]*(?:```|~~~).*$/gm, ' '],
  // A rule across the page, and the one under a table's head.
  [/^[ \t]*(?:[-*_][ \t]*){3,}$/gm, ' '],
  [TABLE_RULE, ' '],
];
const LINE_STARTS: Marks = [
  [/^[ \t]*#{1,6}[ \t]+/gm, ''],
  [/^[ \t]*[-*+•‣▪][ \t]+/gm, ''],
];

function without(marks: Marks, text: string): string {
  return marks.reduce((plain, [mark, instead]) => plain.replace(mark, instead), text);
}

/** For a text whose lines are about to be joined. What stands between two fences stays. */
export function withoutMarkedLines(text: string): string {
  return without(MARKED_LINES, text);
}

const EMPHASIS = ['***', '___', '**', '__', '*', '_', '~~'];

/** Marks inside a word or a sum, as in "my_file" and "2*3", emphasise nothing. */
function opensEmphasis(text: string, at: number, marker: string): boolean {
  if (!/\S/.test(text[at + marker.length] ?? '')) return false;
  const before = text[at - 1] ?? '';
  return marker.startsWith('_') ? !/[\p{L}\p{N}]/u.test(before) : !/\d/.test(before);
}

/** Takes the marker off both ends of what it wraps. */
function unwrap(text: string, marker: string): string {
  let result = '';
  let copied = 0;
  let opener = text.indexOf(marker);
  while (opener >= 0) {
    const start = opener + marker.length;
    if (!opensEmphasis(text, opener, marker)) {
      opener = text.indexOf(marker, opener + 1);
      continue;
    }
    let closer = text.indexOf(marker, start + 1);
    while (closer >= 0 && /\s/.test(text.charAt(closer - 1))) closer = text.indexOf(marker, closer + 1);
    if (closer < 0) break;
    result += text.slice(copied, opener) + text.slice(start, closer);
    copied = closer + marker.length;
    opener = text.indexOf(marker, copied);
  }
  return result + text.slice(copied);
}

function withoutMarkdown(text: string): string {
  let plain = without(LINE_STARTS, withoutMarkedLines(linksAsWords(text)));
  plain = plain.replaceAll(/[ \t]+/g, ' ').replaceAll(/ ?\| ?/g, ', ');
  for (const marker of EMPHASIS) plain = unwrap(plain, marker);
  return plain.replaceAll(/(?<!`)`+([^`]+)`+/g, '$1').replaceAll(/[*_`~]+/g, ' ');
}

const AMOUNT = String.raw`(\d+(?:[.,]\d+)*)`;

const SIGNS: readonly (readonly [RegExp, string])[] = [
  [/&nbsp;/gi, ' '],
  [/&amp;/gi, ' and '],
  [/&lt;/gi, ' less than '],
  [/&gt;/gi, ' greater than '],
  [/&quot;/gi, '"'],
  [/&#39;|&apos;/gi, "'"],
  [/&[mn]dash;/gi, '—'],
  // "0x1F" is no product.
  [/(?<=\d)(?<!\b0)\s*[x×]\s*(?=\d)/g, ' by '],
  [/(?<=\d)\s*%/g, ' percent'],
  [/(?<=\d)\s*°C\b/g, ' degrees celsius'],
  [/(?<=\d)\s*°F\b/g, ' degrees fahrenheit'],
  [/(?<=\d)\s*°/g, ' degrees'],
  [new RegExp(String.raw`\$${AMOUNT}`, 'g'), '$1 dollars'],
  [new RegExp(`£${AMOUNT}`, 'g'), '$1 pounds'],
  [new RegExp(`€${AMOUNT}`, 'g'), '$1 euros'],
];

const DRAWN = /[\u2500-\u259F\uE000-\uF8FF]/g;

/** Empty when there is nothing to say. */
export function spokenForm(text: string | undefined): string {
  const plain = withoutEmoji(addressesAsHosts(withoutMarkdown(text ?? ''))).replace(DRAWN, ' ');
  let spoken = speakNumbers(plain);
  for (const [sign, words] of SIGNS) spoken = spoken.replace(sign, words);
  const tidy = withSingleCommas(spoken);
  return hasLetterOrDigit(tidy) ? tidy : '';
}

export function needsSpokenForm(text: string, spoken: string): boolean {
  return spoken !== collapseSpaces(text);
}
