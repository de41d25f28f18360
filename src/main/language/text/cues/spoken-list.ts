// Reads the items of a list that was said in one breath: "milk, eggs and bread", "we need chairs tables and plates",
// «لبن وبيض وعيش».
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { trimBothOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { CLASS, hasClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { canBeAdjective } from '../words/word-forms.ts';

export interface SpokenList {
  /** What the items belong to, without a colon: "For the trip we need". Empty for a bare list. */
  lead: string;
  items: string[];
}

const FEWEST_ITEMS = 3;
/** Where a list was asked for, two make one. */
const FEWEST_ASKED_FOR = 2;
const LONGEST_ITEM = 4;
/** An item that holds one of these is a clause, so its commas are not those of a list. */
const isOfClause = (word: string) =>
  SUBJECT_PRONOUNS.has(word) ||
  (hasClass(word, CLASS.AUX | CLASS.CONJ | CLASS.WH) && !hasClass(word, CLASS.PREP));
const ANNOUNCED = /^([^:]{1,120}:)\s+(?=\S)/;
/** "For the trip we need", "you have to bring", "the colours are" */
const LEAD =
  /^(.{0,120}?\b(?:(?:i|we|you|they|he|she)(?:['’]ll)?\s+(?:\w+\s+){0,3}?(?:need|needs|want|wants|bring|buy|get|order|pack|take|discussed|covered|bought|ordered|packed|planned)(?:\s+to\s+(?:bring|buy|get|order|pack|take))?|are|is|includes?))\s+(?=\S)/i;
const ARABIC_LEAD =
  /^(.{0,60}?(?<!\S)(?:محتاج|محتاجين|محتاجه|محتاجة|نحتاج|عايز|عايزين|عاوزين|اشتري|هات|جيب))\s+(?=\S)/u;
const COMMA = /[,،]/;
const LINK = /\s*[,،]\s*(?:(?:and|or)\s+|و(?=\p{L}{2}))?|\s+(?:and|or)\s+/iu;
const ARABIC_LINK = /\s*[,،]\s*و?(?=\p{L}{2})|\s+و(?=\p{L}{2})/u;
const EDGE = /[\s,،;:.!?؟—-]/;

/** "A tent two blankets cold water" without its commas: what only describes belongs to the word behind it. */
function nounsOf(text: string): string[] {
  const items: string[] = [];
  let open = false;
  for (const word of splitWords(text)) {
    const joins = open || (word === 'of' && items.length > 0);
    items.push(joins ? `${items.pop()} ${word}` : word);
    open = hasClass(word, CLASS.DET | CLASS.NUM | CLASS.PREP) || /^\d/.test(word) || canBeAdjective(word);
  }
  return items;
}

/** `isAskedFor` also takes words without commas between them for items, and what they belong to without a colon. */
export function readSpokenList(text: string, isAskedFor = false): SpokenList | undefined {
  const said = trimBothOf(collapseSpaces(text), EDGE);
  const isArabic = hasArabic(said);
  const unannounced = isArabic ? ARABIC_LEAD : LEAD;
  const lead = (ANNOUNCED.exec(said) ?? (isAskedFor ? unannounced.exec(said) : null))?.[1] ?? '';
  const pieces = said
    .slice(lead.length)
    .split(isArabic ? ARABIC_LINK : LINK)
    .map((piece) => trimBothOf(piece, EDGE));
  const hasCommas = COMMA.test(said);
  const items = isAskedFor && !isArabic && !hasCommas ? pieces.flatMap(nounsOf) : pieces;
  const isClause = (item: string) =>
    !hasCommas && hasClass(splitWords(item)[0] ?? '', CLASS.PREP | CLASS.AUX | CLASS.CONJ);
  const isItem = (item: string) =>
    !isClause(item) &&
    item.length > 1 &&
    splitWords(item).length <= LONGEST_ITEM &&
    !splitWords(item.toLowerCase()).some(isOfClause) &&
    !/[.!?؟]/.test(item);
  // "My boss writes the minutes"
  const counted = items.filter((item) => hasClass(splitWords(item)[0] ?? '', CLASS.DET | CLASS.NUM)).length;
  if (pieces.length === 1 && counted > 0 && counted < items.length) return undefined;
  const fewest = isAskedFor && pieces.length > 1 ? FEWEST_ASKED_FOR : FEWEST_ITEMS;
  const isList = items.length >= fewest && (isAskedFor || hasCommas) && items.every(isItem);
  return isList ? { lead: trimBothOf(lead, EDGE), items } : undefined;
}
