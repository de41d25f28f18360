// Whether somebody states something lasting about themselves or others. A question and an order tell nothing of them,
// whatever names and things they speak of, so that most runs need no model call.
import { wholeWords } from '../../../../shared/text/phrases.ts';

const CLAUSE_START = String.raw`(?:^|[.,:;!?\n]\s*|\b(?:and|but|because|since|as)\s+)`;
/** What is wanted, or will be done now. */
const FOR_NOW = String.raw`(?:['’](?:d|ll|m)\b|\s+(?:want|need|have to|must|will|would|can|could|should|may|might|am|are)\b)`;
const DAY_OR_MONTH = String.raw`(?:\p{L}+day|January|February|March|April|May|June|July|August|September|October|November|December)\b`;

const TELLS: readonly RegExp[] = [
  // How they like it.
  wholeWords('always|never|usually|normally|every time|from now on|prefer|favou?rite|remember|call me'),
  /(?<!\p{L})(?:دايما|دائما|على طول|كل مر[ةه]|بحب|بفضل|[أا]فضل)(?!\p{L})/u,
  // "I get 25 euros an hour", "I am a nurse", and not "I need it today" or "I am late".
  new RegExp(`${CLAUSE_START}(?:I|we)(?!${FOR_NOW})\\b`, 'i'),
  new RegExp(`${CLAUSE_START}(?:I am|I['’]m|we are|we['’]re) (?:an?|the|from|called)\\b`, 'i'),
  new RegExp(
    `${CLAUSE_START}(?:my|our) \\p{Ll}+(?: \\p{Lu}\\p{L}+)? (?:is|are|has|lives|works|runs|likes)\\b`,
    'iu',
  ),
  /(?<!\p{L})(?:(?:[أا]نا|[إا]حنا|نحن)(?! (?:عايز|عاوز|محتاج|[أا]ريد|نريد))|عند(?:ي|نا)|[أا]سمي)(?!\p{L})/u,
  // "My sister Nora", "Nora, my sister".
  new RegExp(
    String.raw`\b(?:[Mm]y|[Oo]ur) \p{Ll}+ (?!${DAY_OR_MONTH})\p{Lu}\p{Ll}|\p{Lu}\p{Ll}+, (?:my|our) \p{Ll}`,
    'u',
  ),
  /(?<!\p{L})(?!اللي|التي)\p{L}{2,}ي (?:[أا]سمه?ا?|ب[يت]\p{L}{3,})(?!\p{L})/u,
  // A day that comes every year, an address, and a number to call, which is no date.
  /(?:birthday|anniversary|عيد ميلاد)[^.!?؟\n]*\d/iu,
  /\S@\S|(?<![\d-])(?!\d{4}-\d\d-\d\d)\d[\d\s().-]{6,}\d/,
];

export function tellsOfPerson(words: string): boolean {
  return TELLS.some((sign) => sign.test(words));
}
