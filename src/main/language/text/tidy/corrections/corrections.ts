// Carries out a correction that the speaker plainly makes: "on Monday, no, Tuesday" is written "on Tuesday". It is
// plain where both pieces are of one kind and stand in the same place of one sentence. In doubt the words stay.
import { hasArabic } from '../../../../../shared/language/arabic.ts';
import { CAPITALISED } from '../../../../../shared/text/letters.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { partOfDay } from '../../../../../shared/times/grammar/part.ts';
import { meaning, timeWords, word } from '../../../../../shared/times/words/lexicon.ts';
import type { SaidWord } from '../../../../../shared/times/words/said-words.ts';
import { CLASS, hasClass, isClosedClass } from '../../words/word-classes.ts';
import { canBeAdjective } from '../../words/word-forms.ts';
import { type Cue, cueAt, isOwnCorrection, mayHoldCue, SENTENCE_END } from './cue.ts';
import { isWrittenOn, LEADS, type Piece, pieceAt, pieceBefore } from './pieces.ts';

/** "Three, no, four, no, five" */
const MOST_SWEEPS = 3;
/** How far back the piece may stand: "two tickets for Friday, no, three" */
const REACH = 3;
const AND_OR = /^(?:and|or|و|او)$/;
const LONGEST_FRAME = 4;
const LONGEST_NAME = 4;

const isAhead = meaning((said) => said.day);
const halfOfDay = meaning((said) => said.halfOfDay);
const oClock = word((said) => said.oClock);

const QUOTE = /["“”«»]/g;

/** "On Monday, actually Tuesday too" */
const ADDS = wordSet('too also as both كمان برضه برضو ايضا');
const GOES_ON = wordSet(`
  please instead next this morning once twice every daily weekly monthly
  في من علي عن عند مع قبل بعد ل ب و ع الي لحد بدل قدام جنب عشان علشان لان الساعه لو الفجر الضهر الظهر العصر المغرب العشا الصبح المسا بالليل الجاي الجايه القادم القادمه المقبل`);
/** "ورح يكون بالضيعة", "للعشا", "بالمكتب" */
const JOINED_ON =
  /^(?:(?:لل|بال|عال|وال)\p{L}{2}|و(?:ب\p{L}{2}|[هح][يتنا]|س[يتن]\p{L}{2}|[يتن]\p{L}{3}|را?ح|كان|مش|ما|لازم|انا|احنا|عند)(?!\p{L}*ه$))/u;
/** "وأرجو": as written, as without its hamza it could be a word of its own, such as "واضح". */
const JOINED_AND = /^و[أإآ]/;
/** "Fifteen minutes late", "$45 each" and "three tomorrow", but not "three late trains" */
const CLOSES_CLAUSE = wordSet('late early each apiece today tomorrow tonight');
/** "$45 a month" */
const RATE = /^(?:an?|per)$/;
/** An hour counts nothing: not "at two, sorry, three trains are late". */
const HOUR_LEADS = wordSet('at until till before after الساعه');
/** "On Monday, no, tomorrow" is "tomorrow". */
const DAY_LEADS = wordSet('on next this last يوم');
const ARABIC_PRONOUNS = wordSet('انا انت انتي احنا هو هي هم ده دي هذا هذه');
const POINTS_OUT = wordSet('the my your his her our their this that next last');
/** The dialects say ت where the standard language has ث. There "، لا الثلاثاء" means "not on Tuesday". */
const DIALECT_NUMBER = /^(?:ال)?(?:ت[لم]|اتن)/;

/** What is written in the place of the words from `start` to `end`. */
interface Edit {
  start: number;
  end: number;
  text: string;
}

/** The words of a sentence around a correction: "on" "Monday", "no", "Tuesday" */
interface Place {
  text: string;
  words: readonly SaidWord[];
  cue: Cue;
}

/** Whether the sentence could end before this word, so that no new clause began with the piece. */
function mayEndAt({ text, words }: Place, at: number): boolean {
  const next = words[at];
  if (!next) return true;
  if (isWrittenOn(words, at) || ADDS.has(next.text)) return false;
  if (next.marks) return true;
  if (
    GOES_ON.has(next.text) ||
    JOINED_ON.test(next.text) ||
    JOINED_AND.test(text.slice(next.start, next.end)) ||
    partOfDay(words, at) ||
    halfOfDay(words, at) ||
    oClock(words, at)
  )
    return true;
  return (
    hasClass(next.text, CLASS.PREP | CLASS.CONJ) &&
    !hasClass(next.text, CLASS.PRON | (CLASS.AUX & ~CLASS.PREP))
  );
}

/** The same behind a number or a day: "$45 a month", "fifteen minutes late" */
function mayCloseAt(place: Place, at: number): boolean {
  const { words } = place;
  const next = words[at]?.text ?? '';
  if (CLOSES_CLAUSE.has(next)) return mayEndAt(place, at + 1);
  const last = words[at + 1]?.text;
  // "Four thirty your time"
  if (last && (RATE.test(next) || last === 'time')) return mayEndAt(place, at + 2);
  return mayEndAt(place, at);
}

function leadsBefore(words: readonly SaidWord[], at: number, leads = LEADS): number {
  let count = 0;
  while (leads.has(words[at - count - 1]?.text ?? '') && !words[at - count]?.marks) count++;
  return count;
}

function leadsFrom(words: readonly SaidWord[], at: number): number {
  let count = 0;
  while (LEADS.has(words[at + count]?.text ?? '') && !words[at + count + 1]?.marks) count++;
  return count;
}

/** Without what tells many from one: the end of "tablets", and the long vowels of "كراسي" */
const thingOf = ({ text = '' }: Partial<SaidWord> = {}) => text.replace(/s$|ات$|(?<=.)[اويه]/g, '');

function sameWords(words: readonly SaidWord[], first: number, second: number, count: number): boolean {
  return Array.from({ length: count }, (_, at) => words[first + at]?.text === words[second + at]?.text).every(
    Boolean,
  );
}

const COMMA = /^[,،]$/;

/**
 * "Twelve, I mean fourteen, chairs" and "my sister, I mean my cousin, is here" need no comma any more, and "on Tuesday, and
 * bring the keys" keeps its own.
 */
function endOf(
  { text, words }: Place,
  start: number,
  { kind, to }: Pick<Piece, 'to'> & { kind?: Piece['kind'] },
): number {
  const end = words[to - 1]?.end ?? text.length;
  const next = words[to];
  if (!next || !COMMA.test(next.marks)) return end;
  const goesOn = hasClass(next.text, CLASS.PREP) && !/^(?:as|than|since)$/.test(next.text);
  const isCounted = kind === 'number' && !isClosedClass(next.text) && !hasArabic(next.text);
  return goesOn || isCounted || opensAt(words, start) ? text.indexOf(next.marks, end) + 1 : end;
}

/** Writes the words from `from` to `to`, without what was said before them from `start` on. */
function putInPlace(
  place: Place,
  start: number,
  from: number,
  piece: Pick<Piece, 'to'> & { kind?: Piece['kind'] },
  after = '',
): Edit {
  const { text, words } = place;
  const said = text.slice(words[from]?.start, words[piece.to - 1]?.end);
  return { start: words[start]?.start ?? 0, end: endOf(place, start, piece), text: said + after };
}

/** In the standard language "الاثنين، لا الثلاثاء" is no correction, but says on which day it is not. */
function isContrast({ text, words, cue }: Place, old: Piece, piece: Piece): boolean {
  if (!cue.isBareNo) return false;
  const cueWord = text.slice(words[cue.from]?.start, words[cue.to - 1]?.end);
  if (!hasArabic(cueWord)) return piece.from > cue.to;
  const isHour = words[old.from - 1]?.text === 'الساعه';
  return (
    cueWord === 'لا' &&
    !isHour &&
    ![old, piece].some(({ from }) => DIALECT_NUMBER.test(words[from]?.text ?? ''))
  );
}

/** "Ahmed and Sara, no, Ahmed and Mona", "between 10 and 12, sorry, 11 and 12": both are corrected. */
function isOfPair(words: readonly SaidWord[], old: Pick<Piece, 'from'>, piece: Pick<Piece, 'to'>): boolean {
  return [words[old.from - 1], words[piece.to]].every((word) => AND_OR.test(word?.text ?? ''));
}

/** "For six, sorry, for eight people" */
function countsSomething(words: readonly SaidWord[], old: Piece, piece: Piece): boolean {
  const isHour = HOUR_LEADS.has(words[old.from - 1]?.text ?? '');
  return /^(?:number|place)$/.test(piece.kind) && !isHour && !isClosedClass(words[piece.to]?.text ?? '');
}

/** "20%, no, 25%", but not "20%, no, two hours" */
function endsInPercent({ text, words }: Place, to: number): boolean {
  return text.charAt(words[to - 1]?.end ?? text.length) === '%';
}

const TITLE = /^(?:mrs?|ms|dr|prof)$/;
/** "Mr. Okoro" ends no sentence. */
const marksAt = (words: readonly SaidWord[], at: number) =>
  TITLE.test(words[at - 1]?.text ?? '') && words[at]?.marks === '.' ? '' : (words[at]?.marks ?? '');

const opensAt = (words: readonly SaidWord[], at: number) => at === 0 || SENTENCE_END.test(marksAt(words, at));

/** "Monday" and "Tuesday", "two tickets" and "three" */
function ofOneKind(place: Place): Edit | null {
  const { text, words, cue } = place;
  const leads = leadsFrom(words, cue.to);
  const piece = pieceAt(words, cue.to + leads) ?? (leads > 0 ? pieceAt(words, cue.to) : null);
  if (!piece || (endsInPercent(place, cue.from) && !endsInPercent(place, piece.to))) return null;
  const ownLeads = piece.from - cue.to;
  for (let to = cue.from; to >= cue.from - REACH && to > 0; to--) {
    if (to < cue.from && words[to]?.marks) return null;
    const old = pieceBefore(words, to, piece.kind);
    if (!old) continue;
    if (isOfPair(words, old, piece) || isContrast(place, old, piece)) return null;
    const isRepeated = sameWords(words, old.from - ownLeads, cue.to, ownLeads);
    // "Two tablets, no wait, one tablet"
    const isSameUnit =
      to < cue.from &&
      words.slice(to, cue.from).every((unit, at) => thingOf(unit) === thingOf(words[piece.to + at]));
    const isSetOff = Boolean(words[piece.to]?.marks);
    const isCounted =
      to === cue.from &&
      !cue.isBareNo &&
      !isSetOff &&
      !mayCloseAt(place, piece.to) &&
      countsSomething(words, old, piece);
    // "No, two of them are bad"
    if (piece.kind === 'number' && cue.strength !== 'strong' && words[piece.to]?.text === 'of') return null;
    // "One at 3, no, one at 4"
    if (sameWords(words, old.from - 2, piece.from, 2)) return null;
    const closes = isSameUnit ? piece.to + cue.from - to : isCounted ? piece.to + 1 : piece.to;
    // "Monday, no, Tuesday works better"
    const isSubject = opensAt(words, old.from) && !cue.isBareNo && cue.strength !== 'sorry';
    if (!isSubject && !mayCloseAt(place, closes)) return null;
    if (to === cue.from || isSameUnit) {
      const isOther = ownLeads > 0 && !isRepeated;
      const replaced = isOther ? leadsBefore(words, old.from) : ownLeads;
      const dayLeads = isAhead(words, piece.from) ? leadsBefore(words, old.from, DAY_LEADS) : 0;
      return putInPlace(place, old.from - Math.max(replaced, dayLeads), cue.to, piece);
    }
    // "One ticket, no, two"
    const isOne = /^(?:one|1|واحد|واحده)$/.test(words[old.from]?.text ?? '');
    const goesOn = words[piece.to]?.marks === '';
    // "We could go Monday or, no, Tuesday": nothing was counted.
    const isUnfinished = isClosedClass(words[cue.from - 1]?.text ?? '');
    if (!isRepeated || isOne || goesOn || isUnfinished) return null;
    const unit = text.slice(words[to - 1]?.end, words[cue.from - 1]?.end);
    return putInPlace(place, old.from, piece.from, piece, unit);
  }
  return null;
}

function isNameAt({ text, words }: Place, at: number): boolean {
  const word = words[at];
  return word !== undefined && CAPITALISED.test(text.slice(word.start, word.end)) && !pieceAt(words, at);
}

/** "Karim, I mean Kareema" */
function ofNames(place: Place): Edit | null {
  const { words, cue } = place;
  let to = cue.to;
  while (to - cue.to <= LONGEST_NAME && isNameAt(place, to) && (to === cue.to || !marksAt(words, to))) to++;
  const length = to - cue.to;
  let { from } = cue;
  while (
    cue.from - from <= LONGEST_NAME &&
    isNameAt(place, from - 1) &&
    !opensAt(words, from - 1) &&
    (from === cue.from || !marksAt(words, from))
  )
    from--;
  const replaced = cue.from - from;
  // "Sarah Miller, I mean Dana" may keep her name, and "Omar Hassan, I mean Ali Hassan" may open the sentence.
  const isUnclear = replaced > length || (replaced < length && isNameAt(place, from - 1));
  if (length > LONGEST_NAME || replaced === 0 || isUnclear || isOfPair(words, { from }, { to })) return null;
  // "I'm with Sarah, sorry, Dana", but "on Elm Street, sorry, Oak Street"
  const isAddressed = length === 1 && cue.strength === 'sorry' && SENTENCE_END.test(words[to]?.marks ?? '.');
  const isRefined = cue.isBareNo || words[cue.from]?.text === 'actually';
  if (isAddressed || isRefined || !mayEndAt(place, to)) return null;
  return putInPlace(place, from, cue.to, { to });
}

/** "The red pot, no wait, the blue pot": the same words but for one */
function ofOneFrame(place: Place): Edit | null {
  const { words, cue } = place;
  const opening = words[cue.to]?.text ?? '';
  const pointsOut = hasArabic(opening)
    ? !ARABIC_PRONOUNS.has(opening)
    : POINTS_OUT.has(opening) || hasClass(opening, CLASS.PREP);
  // "Page twelve, sorry, page fourteen"
  const isNumbered = pieceAt(words, cue.to + 1) !== null;
  // "In the garage, no, in the shed", but "a good day, no, a great day"
  const isPlace = hasClass(opening, CLASS.PREP) || /^(?:في|من|علي|الي|عند|مع|بعد|قبل)$/.test(opening);
  // "Platform four, no, platform five", but not "one in a hundred, no, a thousand"
  const isSameCount = isNumbered && !isClosedClass(opening) && !hasArabic(opening);
  const isSure =
    cue.strength === 'weak' ? !cue.isBareNo && (isPlace || isSameCount) : pointsOut || isNumbered;
  if (!isSure) return null;
  for (let length = 2; length <= LONGEST_FRAME; length++) {
    const from = cue.from - length;
    if (from < 0 || words[cue.to + length - 1]?.marks || words[from + 1]?.marks) return null;
    // "لشارع النيل، آسف، شارع التحرير"
    const isJoined = /^[لب]/.test(words[from]?.text ?? '') && words[from]?.text.slice(1) === opening;
    if (words[from]?.text !== opening && !isJoined) continue;
    const same = Array.from({ length }, (_, at) => sameWords(words, from + at, cue.to + at, 1)).filter(
      Boolean,
    ).length;
    // "In the garage, I mean in the front garden"
    const to = [length, length + Number(cue.strength === 'strong')]
      .map((count) => cue.to + count)
      .find((end) => mayEndAt(place, end));
    // "The manager left, I mean the old manager" keeps its verb, and "my sister, I mean my cousin, is here" goes on with one.
    const isHead = opensAt(words, from);
    if (same !== length - (isJoined ? 2 : 1) || !to || (isHead && !COMMA.test(words[to]?.marks ?? '')))
      return null;
    const edit = putInPlace(place, from, cue.to, { to });
    return isJoined ? { ...edit, start: edit.start + 1 } : edit;
  }
  return null;
}

/** What is joined in front of an Arabic word: "لمنى", "بالقطر", "الأزرق" */
const JOINED_LEAD = /^(?:لل|[وبفكع]ال|ال|[لبع])(?=\p{L}{2})/u;
const COLOUR =
  /^(ال)?(?:ا?(?:بيض|سود|حمر|زرق|خضر|صفر)(?:اء?)?|بني|رمادي|رصاصي|وردي|زهري|كحلي|سماوي|زيتي|فضي|[ذد]هبي|برتقالي|بنفسجي)$/;

/** What two words must share to stand in the same place, or nothing where that cannot be told. */
function shapeOf(word: string, before: string): string {
  const colour = COLOUR.exec(word);
  if (colour) return `${colour[1] ?? ''}لون`;
  if (hasArabic(word))
    return (JOINED_LEAD.exec(word)?.[0] ?? '').replace('لل', 'ل').replace(/^([بع])ال/, '$1');
  // "مقاس large": an English word for an Arabic one's place
  return /^[a-z]+$/.test(word) && hasArabic(before) ? 'a-z' : '';
}

/** "القميص الأزرق، لا لا، الأسود", "ابعتها لمنى، قصدي لهدى" */
function ofOneShape(place: Place): Edit | null {
  const { words, cue } = place;
  const [before = '', old = '', piece = ''] = [cue.from - 2, cue.from - 1, cue.to].map(
    (at) => words[at]?.text,
  );
  const shape = shapeOf(old, before);
  const isPlain = cue.strength === 'strong' || (!cue.isBareNo && hasArabic(words[cue.from]?.text ?? ''));
  // "الفيلم، أقصد البداية" says which part is meant.
  const mayExplain = shape.endsWith('ال') && cue.to - cue.from === 1;
  // "كلمت سارة، قصدي سلمى": «قصدي» says nothing but that another word was meant.
  const isMeant =
    words[cue.to - 1]?.text === 'قصدي' && hasArabic(old) && hasArabic(piece) && !ARABIC_PRONOUNS.has(piece);
  const isSame = (isMeant || shape !== '') && shape === shapeOf(piece, before) && old !== piece;
  // "بجدة، أقصد بمكة قريب من الحرم": what has its own preposition is whole.
  const isWhole = /^[لبع]$/.test(shape) && cue.strength === 'strong';
  if (!isPlain || !isSame || mayExplain || !before || !(isWhole || mayEndAt(place, cue.to + 1))) return null;
  return putInPlace(place, cue.from - 1, cue.to, { to: cue.to + 1 });
}

const DETERMINERS = /^(?:an?|the|my|your|his|her|our|their)$/;
const articleOf = (word?: SaidWord) => word?.text.replace(/^an$/, 'a');

/** "A small, sorry, a large coffee": the first was broken off before its noun. */
function ofBrokenOff(place: Place): Edit | null {
  const { words, cue } = place;
  const [article, old] = [words[cue.from - 2], words[cue.from - 1]];
  const [again, piece, noun] = words.slice(cue.to, cue.to + 3);
  const isSame = DETERMINERS.test(article?.text ?? '') && articleOf(article) === articleOf(again);
  if (!isSame || cue.isBareNo || !old || !piece || !noun || old.marks || piece.marks || noun.marks)
    return null;
  if (!canBeAdjective(old.text) || isClosedClass(noun.text) || !mayEndAt(place, cue.to + 3)) return null;
  return putInPlace(place, cue.from - 2, cue.to, { to: cue.to + 2 });
}

function correctOnce(text: string): string {
  const words = timeWords(text);
  const edits: Edit[] = [];
  let isQuoted = (words[0]?.marks.match(QUOTE)?.length ?? 0) % 2 === 1;
  for (let at = 1; at < words.length; at++) {
    if ((words[at]?.marks.match(QUOTE)?.length ?? 0) % 2 === 1) isQuoted = !isQuoted;
    const cue = isQuoted ? null : cueAt(words, at);
    if (!cue) continue;
    const place = { text, words, cue };
    if (isOwnCorrection(words, cue)) {
      // "The manager left. I mean the old manager."
      const isNewSentence = words[at]?.marks === '.';
      const ofWords = () => ofNames(place) ?? ofOneFrame(place) ?? ofOneShape(place) ?? ofBrokenOff(place);
      const edit = ofOneKind(place) ?? (isNewSentence ? null : ofWords());
      if (edit && edit.start >= (edits.at(-1)?.end ?? 0)) edits.push(edit);
    }
    at = cue.to - 1;
  }
  return edits.reduceRight(
    (result, edit) => result.slice(0, edit.start) + edit.text + result.slice(edit.end),
    text,
  );
}

export function carryOutCorrections(said: string): string {
  let text = said;
  for (let sweep = 0; sweep < MOST_SWEEPS && mayHoldCue(text); sweep++) {
    const corrected = correctOnce(text);
    if (corrected === text) break;
    text = corrected;
  }
  return text;
}
