// Writes spoken punctuation names as marks: where one is asked for, and where one ends a line.
import {
  closeUpMarksInLines,
  trimEndOf,
  trimLineEnds,
  wordAfter,
  wordBefore,
} from '../../../../shared/text/spacing.ts';
import { anyOf, anyPhrase, wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { JOIN_LEFT, JOIN_RIGHT, joinSpokenMarks } from './joins.ts';
import { isNamedThing, tellsWhere } from './noun-use.ts';
import { NAME_INDEX, nearestSymbol, symbolNamed, type SpokenSymbol } from './punctuation-names.ts';

/** Notes a symbol as placed and gives its glyph, wrapped in markers that `settle` turns into spacing. */
type Place = (symbol: SpokenSymbol) => string;

const APART = '\u0013';
const MOST_STACKED_MARKS = 4;

const NAME = anyPhrase(NAME_INDEX.map(({ name }) => name));
const TRIGGER = String.raw`\b${anyOf('add, type, insert, put, write, give me')}\s+(?:in\s+)?(?:(?:an?|the)\s+)?`;
const TAIL_WORD = anyOf('from the keyboard, on the keyboard, symbol, sign, character, here, please');
const TAIL = String.raw`(?:\s+${TAIL_WORD}\b)*`;
const REQUEST = new RegExp(String.raw`${TRIGGER}(${NAME})\b${TAIL}`, 'gi');
const MISHEARD_REQUEST = new RegExp(String.raw`${TRIGGER}([a-z]+(?:[ -][a-z]+){0,2})\b(${TAIL})`, 'gi');

/** What may stand between a spoken mark and the end of its line. */
const PLACED_OR_SPACE = new RegExp(String.raw`[${JOIN_LEFT}${JOIN_RIGHT}${APART}.,!?;:…\s]`);
const NAME_AT_END = new RegExp(String.raw`(?<=\s)${NAME}$`, 'i');
const CLOSING_WORD = /(?<=[^\n]{2})(?<!\s)[ \t]+(period|full\s+stop|comma)\s*$/i;

const BEFORE_A_VERB = wordSet('i we they he she please');

/** "Put at risk", "add a dash of salt" and "he put a comma in the wrong place" ask for nothing. */
function isPlainSpeech(text: string, request: string, offset: number): boolean {
  const end = offset + request.length;
  const next = wordAfter(text, end);
  if (next === 'of' || (/^\w+\s+at$/i.test(request) && next !== '')) return true;
  const before = wordBefore(text, offset);
  // After other words it is asked for: "we met, type a dash in Cairo".
  const opensClause = !before || BEFORE_A_VERB.has(before) || hasClass(before, CLASS.AUX | CLASS.CONJ);
  return opensClause && tellsWhere(text, end);
}

function placeRequested(text: string, place: Place): string {
  return text.replace(REQUEST, (request, name: string, offset: number) => {
    const symbol = symbolNamed(name);
    return symbol && !isPlainSpeech(text, request, offset) ? place(symbol) : request;
  });
}

function placeMisheard(text: string, place: Place): string {
  return text.replace(MISHEARD_REQUEST, (request, heard: string, tail: string) => {
    const words = heard.split(/[ -]/);
    const readings = words.map((_, dropped) => words.slice(0, words.length - dropped));
    // An exact name comes first, or a near one would swallow the short word after it.
    const name = readings.find((reading) => symbolNamed(reading.join(''))) ?? readings.find(nearestSymbol);
    const symbol = name && nearestSymbol(name);
    // A name that was heard right and is still here has been judged to be plain speech.
    if (!symbol || symbol.name === heard.slice(0, symbol.name.length).toLowerCase()) return request;
    const unused = words.slice(name.length).join(' ');
    return place(symbol) + (unused && ` ${unused}${tail}`);
  });
}

/** Right to left, so that "question mark exclamation mark" places both. */
function placeAtLineEnd(line: string, place: Place): string {
  let result = line;
  for (let round = 0; round < MOST_STACKED_MARKS; round++) {
    const words = trimEndOf(result, PLACED_OR_SPACE);
    const name = NAME_AT_END.exec(words);
    const symbol = name && symbolNamed(name[0]);
    if (!symbol || symbol.ambiguous || isNamedThing(words, name.index, name[0])) break;
    result = words.slice(0, name.index).trimEnd() + place(symbol) + result.slice(words.length);
  }
  return result;
}

/** The only place where an ambiguous name is a mark without being asked for. */
function placeClosingWord(text: string, place: Place): string {
  return text.replace(CLOSING_WORD, (ending, name: string, offset: number) => {
    const symbol = symbolNamed(name);
    return symbol && !isNamedThing(text, offset, name) ? place(symbol) : ending;
  });
}

function settle(text: string): string {
  const spaced = joinSpokenMarks(text.replace(/[ \t]{2,}/g, ' '))
    .replaceAll(APART, ' ')
    .replace(/[ \t]{2,}/g, ' ');
  return closeUpMarksInLines(trimLineEnds(spaced)).trim();
}

/** `applied` lists the glyphs in the order in which they were placed. */
export function applySpokenPunctuation(text: string, enabled = true): { text: string; applied: string[] } {
  const applied: string[] = [];
  if (!enabled || !text) return { text, applied };
  const place: Place = ({ glyph, hug }) => {
    applied.push(glyph);
    if (hug === 'free') return APART + glyph + APART;
    return hug === 'close' ? JOIN_LEFT + glyph : glyph + JOIN_RIGHT;
  };
  const lines = placeMisheard(placeRequested(text, place), place).split('\n');
  const marked = lines.map((line) => placeAtLineEnd(line, place)).join('\n');
  return { text: settle(placeClosingWord(marked, place)), applied };
}
