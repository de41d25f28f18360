// Writes the spoken names of punctuation marks as marks: where one is asked for ("type a comma"), and where one can
// only be meant as a mark.
import { anySpelling, hasArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { sentenceStart } from '../../../../shared/text/sentences.ts';
import {
  closeUpMarksInLines,
  trimEndOf,
  trimLineEnds,
  wordAfter,
  wordBefore,
} from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf, wordSet } from '../../../../shared/text/word-sets.ts';
import { timesIn } from '../../../../shared/times/grammar/said-time.ts';
import { CLASS, hasClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { canBeAdjective } from '../words/word-forms.ts';
import { JOIN_LEFT, JOIN_RIGHT, joinSpokenMarks } from './joins.ts';
import { canBeMark, endsNounPhrase, isSubject, tellsWhere } from './noun-use.ts';
import { ANY_NAME, MARK_NAME, nearestSymbol, symbolNamed, type SpokenSymbol } from './punctuation-names.ts';

/** Notes a symbol as placed and gives its glyph, wrapped in markers that `settle` turns into spacing. */
type Place = (symbol: SpokenSymbol) => string;

interface SaidName {
  symbol: SpokenSymbol;
  start: number;
  end: number;
}

/** What closes each mark that opens something. */
const CLOSED_BY: Readonly<Record<string, string>> = { '(': ')', '[': ']', '{': '}', '"': '"' };
const APART = '\u0013';
/** With so many marks, line breaks among them, somebody dictates every mark. */
const DICTATES_MARKS = 2;

const TRIGGER = String.raw`\b${anyOf('add, type, insert, put, write, give me')}\s+(?:in\s+)?(?:(?:an?|the)\s+)?`;
const TAIL_WORD = anyOf('from the keyboard, on the keyboard, symbol, sign, character, here, please');
const TAIL = String.raw`(?:\s+${TAIL_WORD}\b)*`;
const REQUEST = new RegExp(String.raw`${TRIGGER}(${ANY_NAME})\b${TAIL}`, 'gi');
const MISHEARD_REQUEST = new RegExp(String.raw`${TRIGGER}([a-z]+(?:[ -][a-z]+){0,2})\b(${TAIL})`, 'gi');
const SAID_NAME = new RegExp(String.raw`(?<![\p{L}\p{N}_'’-])${MARK_NAME}(?![\p{L}\p{N}_'’-])`, 'giu');
const QUOTATION =
  /(?<=[\p{L},:]\s+)(?<!\b(?:an?|the|my|your|open|double)\s+)quote\b([,:]?\s(?!unquote\b)[^\n]{1,300}?)\s(?:unquote|end quote)\b/giu;
const NOTHING_MORE = /^[ \t.,!?;:…،؛؟]*(?:\n|\s*$)/;

const BEFORE_A_REQUEST = wordSet('please just then now and');

/** "Put at risk", "add a dash of salt", "he put a comma in the wrong place" and "someone put a slash" ask for nothing. */
function isPlainSpeech(text: string, request: string, offset: number): boolean {
  const end = offset + request.length;
  const next = wordAfter(text, end);
  if (next === 'of' || (/^\w+\s+at$/i.test(request) && next !== '')) return true;
  const before = wordBefore(text, offset);
  if (hasClass(before, CLASS.PRON | CLASS.AUX | CLASS.NEG)) return true;
  // "Dad put a full stop to that": only "put" is also what somebody did.
  return (!before || BEFORE_A_REQUEST.has(before) || /^put\b/i.test(request)) && tellsWhere(text, end);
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

const ARABIC_ADJECTIVE = /^(?!ال)\p{L}{2,}ة$/u;

/** "A big question mark" and "علامة استفهام كبيرة" are things, but "see you at the party question mark" asks. */
function isDescribed(text: string, start: number, nameEnd: number): boolean {
  if (text.startsWith('علام', start)) return ARABIC_ADJECTIVE.test(wordAfter(text, nameEnd));
  const last = wordBefore(text, start);
  const end = text.slice(0, start).trimEnd().length;
  return canBeAdjective(last) && hasClass(wordBefore(text, end - last.length), CLASS.DET);
}

/** Whether nothing else can be meant by the name, taken alone. There are trial periods, but no trial commas. */
function isSurelyMark(text: string, { symbol, start, end }: SaidName): boolean {
  // "We need the following colon sand comma cement"
  if (symbol.glyph === ':' && /^(?:following|follows)$/.test(wordBefore(text, start))) return true;
  return /^[.:-]$/.test(symbol.glyph) ? !endsNounPhrase(text, start) : !isDescribed(text, start, end);
}

/** "لحظة فاصلة", a decisive moment, but "لبن فاصلة جبنة فاصلة" lists. */
function isDecisive(text: string, { symbol, start }: SaidName): boolean {
  return symbol.name === 'فاصلة' && wordBefore(text, start).endsWith('ة');
}

const NAME_REACH = 40;
/** What describes nothing that was said before it. */
const OPENS_CLAUSE_AR = /^(?:لا|لن|لم|ما|مش|مو|[أا]نا|[إا]حنا|نحن|[أإا]نت[يوم]?|هل|يا|ممكن)$/;

/** No noun follows what has an article, a pronoun or an ending of its own: "المساعدة", "ردكم", "شكرا". */
const TAKES_NO_NOUN = [
  /^(?:[وبفك]?ال|لل)\p{L}{2,}$/u,
  /^(?!(?:ل|من|معا?|عن|في|[إا]لي|علي|عند|لدي|بين|هنا|هنال|[كل]?ذل|تل|بن)كم?$)\p{L}{2,}كم?$/u,
  /^\p{L}{3,}(?<!ن|ه|و|م)ا$/u,
];
/** What is won, lost or measured in points, and what has a dot */
const HAS_POINTS =
  /(?:^| )(?:و?[اسهبيتن]{0,2}(?:كسب|خسر|ربح|عط|منح|خصم|زاد|زيد|رتفع|نخفض|نزل|هبط|بقي|فاضل|عند|ض[اي]ف|طرح|ناقش)\S{0,3}|(?:ال)?(?:فرق|فارق|باقي|حرف)|كل)(?= |$)/u;
const FEWEST_WORDS_IN_SENTENCE = 3;

/**
 * "أرسلوا الفاتورة قبل نهاية الأسبوع نقطة", "هو مسافر غدا نقطة هل تعرف السبب": a full stop, where the words before it are
 * a sentence that needs no point.
 */
function endsSentence(text: string, { symbol, start, end }: SaidName): boolean {
  if (symbol.name !== 'نقطة' || !(endsLine(text, end) || wordAfter(text, end) === 'هل')) return false;
  const sentence = text.slice(sentenceStart(text, start), start).trim();
  const isWhole = splitWords(sentence).length >= FEWEST_WORDS_IN_SENTENCE;
  const last = wordBefore(text, start);
  const isClosed = TAKES_NO_NOUN.some((form) => form.test(last)) || endsInDay(sentence);
  return isWhole && isClosed && !HAS_POINTS.test(normalizeForMatch(sentence));
}

/** "هو مسافر بكرة" */
function endsInDay(sentence: string): boolean {
  const words = sentence.slice(-NAME_REACH);
  return timesIn(words).some(({ said, end }) => said.day !== undefined && end === words.length);
}

/**
 * "نرفق لكم العقد فاصلة ونرجو توقيعه": no adjective of "العقد" has that form, and behind it a clause begins. "الأيام فاصلة
 * وحاسمة" describes.
 */
function partsClauses(text: string, { symbol, start, end }: SaidName): boolean {
  if (symbol.name !== 'فاصلة') return false;
  // "عندنا اجتماع فاصلة لا تنسى", but not "مرحلة فاصلة أنا متأكد"
  if (OPENS_CLAUSE_AR.test(wordAfter(text, end)) && !wordBefore(text, start).endsWith('ة')) return true;
  // "السلام عليكم فاصلة أرسلت لكم الملف"
  if (
    /(?:[أا]ما بعد|السلام عليكم|وبركاته|تحي[ةه] طيب[ةه]|المحترم(?:[ةه]|ين)?|(?:صباح|مساء) الخير)\s*$/.test(
      text.slice(Math.max(0, start - NAME_REACH), start),
    )
  )
    return true;
  // "يا طنط سعاد فاصلة وحشتيني": nothing describes whom one calls.
  if (/(?<!\S)يا(?: \S+){1,3}\s*$/.test(text.slice(Math.max(0, start - NAME_REACH), start))) return true;
  return (
    /^(?:[وبل]?ال|لل)\p{L}+(?<!ة|ات)$|(?:ك|كم|نا|ها|هم)$/u.test(wordBefore(text, start)) &&
    /^(?:و\p{L}{2,}(?<!ة)|لكن|بس|ثم)$/u.test(wordAfter(text, end))
  );
}

/** "هلا نوف نقطتين الغدا عند أمي", "ملاحظة نقطتين الباب مقفول", but "الفريق خسر نقطتين" */
const CALLS_OR_LABELS = new RegExp(
  `^${anySpelling(
    '(?:(?:هلا|مرحبا|اهلا|هاي|عزيزي|عزيزتي|السلام عليكم|(?:صباح|مساء) الخير|يا)(?: \\S+){0,3}|(?:ملاحظه|تنبيه|المطلوب|العنوان|الموضوع|المقادير|المكونات|الموعد|المكان|التاريخ|الاسم|السبب)(?: \\S+)?)',
  )}$`,
  'u',
);

function opensWhatFollows(text: string, { symbol, start, end }: SaidName): boolean {
  const before = text.slice(sentenceStart(text, start), start).trim();
  return symbol.glyph === ':' && !endsLine(text, end) && CALLS_OR_LABELS.test(before);
}

/** "The roof is done semicolon the windows come next week" */
function partsSentence(text: string, { symbol, start, end }: SaidName): boolean {
  if (symbol.glyph !== ';' || endsNounPhrase(text, start)) return false;
  const next = wordAfter(text, end);
  return (
    SUBJECT_PRONOUNS.has(next.toLowerCase()) ||
    /^(?:the|my|our|your|his|her|their|this|that|there)$/i.test(next)
  );
}

/** The speaker paused before a name that was said to the program, and after it. */
function isSetOff(text: string, { start, end }: Pick<SaidName, 'start' | 'end'>): boolean {
  return /[,،]\s*$/.test(text.slice(Math.max(0, start - 2), start)) && /^[,،](?!\S)/.test(text.slice(end));
}

/** Fewer words may be the next item of a list: "a space, comma, or tab", "dot, comma, dash" */
const FEWEST_AFTER_A_PAUSE = 3;

/** "Thanks, comma, see you tomorrow" */
function isMarkBetweenPauses(text: string, name: SaidName): boolean {
  if (!/^[,;]$/.test(name.symbol.glyph) || !isSetOff(text, name)) return false;
  const [next = ''] = text.slice(name.end + 1).split(/[,.;:!?\n]/, 1);
  const words = splitWords(next);
  return words.length >= FEWEST_AFTER_A_PAUSE && !/^(?:and|or)$/.test(words[0] ?? '');
}

function endsLine(text: string, end: number): boolean {
  return NOTHING_MORE.test(text.slice(end));
}

/** "Open bracket" is a mark where something closes it, and else an order to somebody. */
function isClosed({ symbol, start }: SaidName, lastStarts: ReadonlyMap<string, number>): boolean {
  const closing = symbol.hug === 'open' && CLOSED_BY[symbol.glyph];
  return !closing || (lastStarts.get(closing) ?? 0) > start;
}

/** Whether the name is one half of a pair whose other half is said too: «افتح قوس … اقفل القوس قبل التوقيع». */
function isHalfOfPair(
  { glyph, hug }: SpokenSymbol,
  opened: ReadonlySet<string>,
  closed: ReadonlySet<string>,
): boolean {
  if (hug === 'open') return closed.has(CLOSED_BY[glyph] ?? '');
  return hug === 'close' && [...opened].some((opening) => CLOSED_BY[opening] === glyph);
}

/** The names that are meant as marks, from first to last. */
function dictatedMarks(text: string): SaidName[] {
  const names = [...text.matchAll(SAID_NAME)];
  const symbols = names.map(([name]) => symbolNamed(name));
  const glyphsThat = (hug: SpokenSymbol['hug']) =>
    new Set(symbols.flatMap((symbol) => (symbol?.hug === hug ? [symbol.glyph] : [])));
  const [opened, closed] = [glyphsThat('open'), glyphsThat('close')];
  const last = names.at(-1);
  const saysEachMark = names.length > 2 && last !== undefined && endsLine(text, last.index + last[0].length);
  const said = names.flatMap(({ 0: name, index: start }) => {
    const symbol = symbolNamed(name);
    const end = start + name.length;
    // "I'd question Mark about it"
    if (/^\p{Ll}+ \p{Lu}/u.test(name) && !endsLine(text, end)) return [];
    // «اشرح الموضوع نقطة نقطة»: point by point
    if (hasArabic(name) && [wordBefore(text, start), wordAfter(text, end)].includes(name)) return [];
    // "Comma or no comma?"
    if (/^[.,;:]$/.test(symbol?.glyph ?? '') && /^[?؟]/.test(text.slice(end))) return [];
    const follows = symbol?.hug === 'open' || /\S/.test(text.slice(0, start));
    if (!symbol || !follows) return [];
    const isPaired = hasArabic(name) && isHalfOfPair(symbol, opened, closed);
    if (!isPaired && !canBeMark(text, start, end, saysEachMark)) return [];
    return symbol.needs === 'nothing' || !isSubject(text, start, end) ? [{ symbol, start, end }] : [];
  });
  const lastStarts = new Map(said.map(({ symbol, start }) => [symbol.glyph, start]));
  const sure = said.filter((name) => isSurelyMark(text, name) && isClosed(name, lastStarts));
  const endsInMark = sure.some(({ end }) => endsLine(text, end));
  // "الأستاذة هالة نقطتان نرفق لكم الكشف نقطة"
  const telling = sure.filter(
    ({ symbol, end }) =>
      symbol.needs !== 'company' ||
      endsLine(text, end) ||
      (symbol.glyph === ':' && (endsInMark || text.trim().includes('\n'))),
  );
  // "Dear Mr Patel comma thank you for your letter full stop": a letter is no kind of full stop.
  // "وصلت المطار نقطة بنتظرك عند البوابة نقطة"
  const stops = sure.filter(({ symbol }) => symbol.name === 'نقطة');
  const closesEach = stops.length > 1 && endsInMark;
  const closes =
    closesEach ||
    said.some((name) => name.symbol.name === 'full stop' && !sure.includes(name) && endsLine(text, name.end));
  const dictates = telling.length + Number(closes) + text.trim().split('\n').length - 1 >= DICTATES_MARKS;
  return dictates
    ? said.filter((name) => name.symbol.needs !== 'nothing' || sure.includes(name))
    : sure.filter((name) => {
        const { needs } = name.symbol;
        return (
          needs === 'nothing' ||
          partsClauses(text, name) ||
          endsSentence(text, name) ||
          partsSentence(text, name) ||
          isMarkBetweenPauses(text, name) ||
          opensWhatFollows(text, name) ||
          (needs === 'closing' && endsLine(text, name.end) && !isDecisive(text, name))
        );
      });
}

function placeDictated(text: string, place: Place): string {
  let result = '';
  let copied = 0;
  let beginsSentence = false;
  const copyTo = (end: number) => {
    const piece = text.slice(copied, end);
    result += beginsSentence ? piece.replace(/^[\s,،]*\p{Ll}/u, (start) => start.toUpperCase()) : piece;
  };
  for (const name of dictatedMarks(text)) {
    const { symbol, start, end } = name;
    const isPaused = isSetOff(text, name);
    copyTo(isPaused ? trimEndOf(text.slice(0, start), /[\s,،]/).length : start);
    result += (isPaused ? ' ' : '') + place(symbol);
    // "Open quote. Stop. Close quote."
    copied = isPaused || (symbol.hug === 'open' && /^[.,،](?!\S)/.test(text.slice(end))) ? end + 1 : end;
    beginsSentence = /^[.?!]$/.test(symbol.glyph);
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
    .replace(/[ \t]{2,}/g, ' ');
  return closeUpMarksInLines(trimLineEnds(spaced)).trim();
}

/** `applied` lists the glyphs, those that were asked for first. */
export function applySpokenPunctuation(text: string, enabled = true): { text: string; applied: string[] } {
  const applied: string[] = [];
  if (!enabled || !text) return { text, applied };
  const place: Place = ({ glyph, hug }) => {
    applied.push(glyph);
    if (hug === 'free') return APART + glyph + APART;
    return hug === 'close' ? JOIN_LEFT + glyph : glyph + JOIN_RIGHT;
  };
  return {
    text: settle(placeDictated(placeMisheard(placeRequested(openQuotations(text), place), place), place)),
    applied,
  };
}
