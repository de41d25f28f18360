// Whether somebody states something lasting about themselves or others: who somebody is, what they usually do, and how they
// like it. What has happened, lies at hand or is wanted now is over with the task, so that most runs need no model call.
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { KIN } from '../../../language/text/repair/subject.ts';
import { isPast } from '../../../language/text/words/irregular-verbs.ts';

const CLAUSE_START = String.raw`(?:^|[.,:;!?\n]\s*|\b(?:but|because|since|as)\s+|(?<!\p{Lu}\p{L}*\s)\band\s+)`;
const ADVERB = either('also|always|both|never|each|just|mostly|now|often|only|really|still|usually');

/** "I get 25 euros an hour", with what follows the verb. */
const OF_ONESELF = new RegExp(
  String.raw`${CLAUSE_START}(?:I|we)\s+(?:${ADVERB}\s+)*(?<verb>\p{L}+)(?!['’])(?<rest>[^.,;!?\n]*)`,
  'giu',
);
/** "My sister lives in Cairo", "our shop is the one by the river" */
const OF_THEIRS = new RegExp(
  String.raw`${CLAUSE_START}(?:my|our)\s+(?<whose>\p{Ll}+)(?:\s\p{Lu}\p{L}+)?\s+(?<verb>\p{Ll}+s|are|have)\b(?<rest>[^.,;!?\n]*)`,
  'giu',
);

/** What is wanted, thought or will be done now. */
const FOR_NOW = wholeWords(
  'wants?|needs?|must|will|would|can|could|should|may|might|shall|did|was|were|been|think|hope|guess|know|see|mean|owe',
);
/** "On Mondays" comes again and again, and "on Monday" once. */
const ONCE = new RegExp(
  String.raw`\b(?:${either('today|tonight|tomorrow|yesterday|now|later|soon|already|this|next|last')}|on \p{L}+day)\b`,
  'iu',
);
/** "Two daughters", and not "sent it" or "to go" */
const SOMETHING = /^ (?:an?|no|some|many|\d+|one|two|three|four|five|six)\b/i;
/** "I have three offers in my Downloads" */
const AT_HAND = wholeWords('in my|on my|open|here|somewhere|by mail|about (?:it|that|this)');
const IS_SOMEBODY = /^(?: (?:an?|the|called|from|my|our)\b| \p{Lu})/u;

const isOver = (verb: string) => verb.endsWith('ed') || isPast(verb);

function lasts(verb: string, rest: string, whose = ''): boolean {
  if (FOR_NOW.test(verb) || isOver(verb) || ONCE.test(rest)) return false;
  if (/^ha(?:ve|s)$/.test(verb)) return SOMETHING.test(rest) && !AT_HAND.test(rest);
  if (/^(?:am|are|is)$/.test(verb))
    return IS_SOMEBODY.test(rest) || (KIN.has(whose) && !/^ \p{L}+ing\b/u.test(rest));
  return true;
}

const DAY_OR_MONTH = String.raw`(?:\p{L}+day|January|February|March|April|May|June|July|August|September|October|November|December)\b`;

const TELLS: readonly RegExp[] = [
  // How they like it, and what comes again.
  wholeWords(
    String.raw`(?<!\b(?:that|which|who)\s(?:\w+\s)?)(?:always|never|usually|normally)`,
    'every time|from now on|prefer|favou?rite|remember|call me',
  ),
  /\bon \p{L}+days\b/iu,
  /(?<!\p{L})(?:دايما|دائما|على طول|كل مر[ةه]|بحب|بفضل|[أا]فضل)(?!\p{L})/u,
  new RegExp(`${CLAUSE_START}(?:I['’]m|we['’]re) (?:an?|the|from|called)\\b`, 'iu'),
  /(?<!\p{L})(?:(?:[أا]نا|[إا]حنا|نحن)(?! (?:عايز|عاوز|محتاج|[أا]ريد|نريد))|[أا]سمي)(?!\p{L})/u,
  // «عندي بنتين», and not «الصفحة المفتوحة عندي»
  /(?:^|[.,:;!؟،؛\n]\s*)عند(?:ي|نا)(?!\p{L})/u,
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
  const statements = [OF_ONESELF, OF_THEIRS].flatMap((pattern) => [...words.matchAll(pattern)]);
  return (
    TELLS.some((sign) => sign.test(words)) ||
    statements.some(({ groups: { verb = '', rest = '', whose } = {} }) =>
      lasts(verb.toLowerCase(), rest, whose),
    )
  );
}

/** "What is your shoe size?", but not "Which of your videos do you still need?" The answer holds for other tasks, too. */
const ASKS_OF_PERSON: readonly RegExp[] = [
  /\b(?:what|who|where|when|how old)(?:['’]s| is| are) (?:your\b|\p{Lu})/iu,
  /\bdo you (?:usually|normally|always|prefer|like)\b/i,
  /(?:[إا]سم|عنوان|مقاس|رقم|ميلاد)(?:ك|كم)(?!\p{L})/u,
];

export const asksOfPerson = (question: string) => ASKS_OF_PERSON.some((sign) => sign.test(question));
