// Writes the spoken names of punctuation marks, and of layout, as marks: where one is asked for ("type a comma"), and where
// the speaker says marks (said-marks.ts).
import {
  closeUpMarksInLines,
  trimEndOf,
  trimLineEnds,
  trimStartOf,
  wordAfter,
  wordBefore,
} from '../../../../shared/text/spacing.ts';
import { anyOf, wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass, isClosedClass } from '../words/word-classes.ts';
import { continuesSentence } from '../cues/last-request.ts';
import { JOIN_LEFT, JOIN_RIGHT, joinSpokenMarks } from './joins.ts';
import { isOfLetter } from './letter-lines.ts';
import { ANY_NAME, nearestSymbol, symbolNamed, type SpokenSymbol } from './punctuation-names.ts';
import { saidMarks } from './said-marks.ts';
import { isFragment } from './short-dictation.ts';

/** Notes a symbol as placed and gives its glyph, wrapped in markers that `settle` turns into spacing. */
type Place = (symbol: SpokenSymbol) => string;

const APART = '\u0013';

const TRIGGER = String.raw`\b${anyOf('add, type, insert, put, write, press, give me')}\s+(?:in\s+)?(?:(?<article>an?|the)\s+)?`;
const TAIL_WORD = anyOf('from the keyboard, on the keyboard, symbol, sign, character, here, please');
const TAIL = String.raw`(?:\s+${TAIL_WORD}\b)*`;
const REQUEST = new RegExp(String.raw`${TRIGGER}(?<name>${ANY_NAME})\b${TAIL}(?<own>[.,:،](?!\S))?`, 'gi');
const MISHEARD_REQUEST = new RegExp(
  String.raw`${TRIGGER}(?<heard>[a-z]+(?:[ -][a-z]+){0,2})\b(?<tail>${TAIL})`,
  'gi',
);
const QUOTATION =
  /(?<=[\p{L},:]\s+)(?<!\b(?:an?|the|my|your|open|double)\s+)quote\b([,:]?\s(?!unquote\b)[^\n]{1,300}?)\s(?:unquote|end quote)\b/giu;
/** How far back a request looks for what it may belong to */
const SENTENCE_REACH = 200;
const BEFORE_AN_ORDER = wordSet('please just then now and');

/** A request for a mark, in its text */
interface Request {
  symbol: SpokenSymbol;
  start: number;
  end: number;
  article?: string;
}

/**
 * Whether the words only speak of a mark: "he put a comma in the wrong place", "add a dash of salt", "put the colon back",
 * "put a dash at the end". "We met type a comma in Cairo" asks for one.
 */
function speaksOfMark(text: string, { symbol, start, end, article = '' }: Request): boolean {
  const before = wordBefore(text, start);
  const next = wordAfter(text, end);
  // "Please add a comma" is said to somebody.
  const isInSentence =
    hasClass(before, CLASS.PRON) ||
    BEFORE_AN_ORDER.has(before) ||
    continuesSentence(text.slice(Math.max(0, start - SENTENCE_REACH), start));
  if (next === 'of' || isInSentence) return true;
  if (/^the$/i.test(article) || /\bat$/i.test(text.slice(start, end))) return next !== '';
  // "Put colon cancer on the list", "add dash cams to the order": a first mark can only belong to the word behind it.
  if (!before && next) return symbol.hug !== 'open' || (symbol.points === 'asked' && !article);
  // "Dad put a full stop to that": only "put" is also what somebody did.
  return (
    /^put\b/i.test(text.slice(start)) && (hasClass(next, CLASS.PREP) || /^(?:when|if|next|there)$/.test(next))
  );
}

function placeRequested(text: string, place: Place): string {
  return text.replace(REQUEST, (said: string, ...rest) => {
    const { article, name = '', own = '' }: Record<string, string | undefined> = rest.at(-1);
    const start: number = rest.at(-3);
    const symbol = symbolNamed(name);
    const end = start + said.length - own.length;
    if (!symbol || speaksOfMark(text, { symbol, start, end, article })) return said;
    return place(symbol) + own.replace(ownMarkAfter(symbol), '');
  });
}

function placeMisheard(text: string, place: Place): string {
  return text.replace(MISHEARD_REQUEST, (request: string, ...rest) => {
    const { article, heard = '', tail = '' }: Record<string, string | undefined> = rest.at(-1);
    const start: number = rest.at(-3);
    const words = heard.split(/[ -]/);
    const readings = words.map((_, dropped) => words.slice(0, words.length - dropped));
    // A name that was heard right and is still here has been judged to be plain speech.
    const name = readings.some((reading) => symbolNamed(reading.join('')))
      ? undefined
      : readings.find(nearestSymbol);
    const symbol = name && nearestSymbol(name);
    const unused = words.slice(name?.length).join(' ');
    const end = start + request.length - (unused && ` ${unused}${tail}`).length;
    if (!symbol || speaksOfMark(text, { symbol, start, end, article })) return request;
    return place(symbol) + (unused && ` ${unused}${tail}`);
  });
}

/** The recogniser writes marks of its own around a name, which go with it: "Dear Sam, comma. New line. Hi." */
function ownMarkAfter({ glyph, hug }: SpokenSymbol): RegExp {
  return hug === 'break' || /^[.,:;!?…،؛؟]$/.test(glyph) ? /^[.,:،](?!\S)/ : /^[,،](?!\S)/;
}

/** Without the comma that the recogniser wrote at the end. One that was said stays. */
function withoutPause(text: string): string {
  const end = trimEndOf(text, /[ \t,،]/).length;
  return text.slice(0, text.charAt(end - 1) === JOIN_LEFT ? end + 1 : end);
}

const STATES =
  /(?<!\p{L})(?:is|are|was|were|has|have|had|will|can|could|would|should|i|we|he|she|they|it)(?!\p{L})|['’](?:s|m|re|ll|ve)\b/iu;

/**
 * The line behind which a break was said, without the comma that the recogniser heard there: "Milk, new line, eggs". Only
 * the lines of a letter end in one. What states something ends in a full stop.
 */
function withLineEnded(text: string, next: string): string {
  const line = text.slice(text.lastIndexOf('\n') + 1).trim();
  // "Sam, new line, thanks for the cake"
  const callsSomebody = line === text.trim() && !line.includes(' ') && !isFragment(next);
  if (!/(?<!\u0011)[,،]$/.test(line) || isOfLetter(line) || callsSomebody) return text;
  return withoutPause(text) + (STATES.test(line) ? '.' : '');
}

const isItem = ({ glyph }: SpokenSymbol) => glyph.endsWith(' ');
const BULLET = symbolNamed('bullet point');

function placeSaid(text: string, place: Place): string {
  let result = '';
  let copied = 0;
  let beginsSentence = false;
  let goesOn = false;
  const copyTo = (end: number) => {
    const piece = text.slice(copied, end);
    if (beginsSentence) result += piece.replace(/^[\s,،]*\p{Ll}/u, (start) => start.toUpperCase());
    // "I checked the logs, comma. But there was nothing."
    else if (goesOn && (isClosedClass(wordAfter(piece, 0)) || hasClass(wordAfter(piece, 0), CLASS.ADV)))
      result += piece.replace(/^\s*\p{Lu}(?!['’\s]|$)/u, (start) => start.toLowerCase());
    else result += piece;
  };
  const names = saidMarks(text);
  for (const [at, { symbol: said, start, end }] of names.entries()) {
    copyTo(start);
    if (said.hug === 'break')
      result = withLineEnded(result, trimStartOf(text.slice(end, names[at + 1]?.start), /[\s.,،]/));
    // "New line, dash, milk"
    const symbol = said.glyph === '-' && BULLET && trimEndOf(result, /[ \t]/).endsWith('\n') ? BULLET : said;
    const isPaused = ownMarkAfter(symbol).test(text.slice(end, end + 2));
    if (isItem(symbol) || (isPaused && symbol.hug !== 'break')) result = `${withoutPause(result)} `;
    // "New line, bullet point" breaks the line once.
    if (isItem(symbol) && result.endsWith('\n ')) result = result.slice(0, -2);
    // "Open quote where have you been", "she asked comma open quote where have you been"
    const opensQuote =
      symbol.glyph === '"' && symbol.hug === 'open' && /(?:^|[.?!:,]\u0012?)\s*$/.test(result);
    result += place(symbol);
    copied = isPaused ? end + 1 : end;
    beginsSentence = /^[.?!؟]$/.test(symbol.glyph) || result.trim() === '' || opensQuote;
    goesOn = /^[,;]$/.test(symbol.glyph) && text.charAt(end) === '.';
  }
  copyTo(text.length);
  return result;
}

/** "She said quote never unquote", but not "his quote unquote friends". */
function openQuotations(text: string): string {
  return text.replace(QUOTATION, 'open quote$1 close quote');
}

function settle(text: string): string {
  const spaced = joinSpokenMarks(text.replace(/[ \t]{2,}/g, ' '))
    .replaceAll(APART, ' ')
    .replace(/[ \t]{2,}/g, ' ')
    .replaceAll('\n ', '\n');
  return closeUpMarksInLines(trimLineEnds(spaced)).trim();
}

/** `applied` lists the glyphs, those that were asked for first. */
export function applySpokenPunctuation(text: string): { text: string; applied: string[] } {
  const applied: string[] = [];
  if (!text) return { text, applied };
  const place: Place = ({ glyph, hug }) => {
    applied.push(glyph);
    if (hug === 'break') return glyph;
    if (hug === 'free') return APART + glyph + APART;
    return hug === 'close' ? JOIN_LEFT + glyph : glyph + JOIN_RIGHT;
  };
  return {
    text: settle(placeSaid(placeMisheard(placeRequested(openQuotations(text), place), place), place)),
    applied,
  };
}
