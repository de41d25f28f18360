// What a question says of where to look and how hard: the connected services it names, and its words for their search.
import { ASK_SERVICES, type AskService } from '../../../../shared/ask/services.ts';
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { trimBothOf } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { arabicParts, arabicWords, padded } from './arabic-phrases.ts';
import { tokenize } from './tokenize.ts';

const NAMED_BY: Record<AskService, { english: RegExp; arabic: RegExp }> = {
  gmail: {
    english: wholeWords('e-?mails?|mails?|gmail|inbox|sent me|wrote to me|replied|reply|thread'),
    arabic: arabicWords('ايميل', 'الايميل', 'ميل', 'بريد', 'رساله', 'جيميل'),
  },
  calendar: {
    english: wholeWords(
      "calendar|schedule[ds]?|events?|appointment|when is|when['’]s|next meeting|invite|booked",
    ),
    arabic: arabicWords('كالندر', 'التقويم', 'موعد', 'ميعاد', 'معاد', 'الجدول'),
  },
  drive: {
    english: wholeWords('drive|docs?|document|google doc|sheet|spreadsheet|files?'),
    arabic: arabicWords('درايف', 'ملف', 'مستند', 'دوك', 'شيت'),
  },
  notion: {
    english: wholeWords('notion|wiki|pages?|spec'),
    arabic: arabicWords('نوشن', 'صفحه'),
  },
  slack: {
    english: wholeWords('slack|channel|dms?|messaged|pinged'),
    arabic: arabicWords('سلاك', 'قناه', 'شات'),
  },
};

export function namedServices(question: string): AskService[] {
  const words = padded(question);
  return ASK_SERVICES.filter((service) => {
    const { english, arabic } = NAMED_BY[service];
    return english.test(question) || arabic.test(words);
  });
}

const MAX_SEARCH_WORDS = 6;
const BETWEEN_PIECES = /[^\p{L}\p{N}@.'_-]+/u;
const MARK = /[.'_-]/;

/** They say where to look, or that something is asked. */
const NO_SEARCH_WORDS = wordSet(
  normalizeForMatch(`find show give list says anything everything emails email mail mails calendar notion slack drive doc
    docs document message messages note notes recent recently latest
    قال قالت قالي بتاع بتاعت عايز ايميل إيميل الاسبوع الشهر`),
);

/** Up to six words that a service can be searched for, as the user wrote them. */
export function searchWords(text: string): string {
  const taken = new Map<string, string>();
  for (const piece of text.split(BETWEEN_PIECES)) {
    const word = trimBothOf(piece, MARK);
    const folded = normalizeForMatch(word);
    if (tokenize(word).length === 0 || NO_SEARCH_WORDS.has(folded) || taken.has(folded)) continue;
    taken.set(folded, word);
    if (taken.size === MAX_SEARCH_WORDS) break;
  }
  return [...taken.values()].join(' ');
}

const LONG_QUESTION = 220;
const HARD = wholeWords(
  String.raw`why|compare|comparison|chang(?:e|ed|ing)|over time|trend|pattern|summari[sz]e|overview|everything`,
  String.raw`all my|all the|all of my|all of the|across|timeline|history of|prepare me|brief me|what should i|plan`,
  String.raw`(?:differen|evolv)\w*`,
);
const WRITES = wholeWords('write|draft');
const PIECE_OF_WRITING = wholeWords('email|message|recap|update|memo|reply');
const HARD_AR = arabicParts(
  'ليه',
  'لماذا',
  'قارن',
  'الفرق',
  'اتغير',
  'لخص',
  'ملخص',
  'كل حاجه',
  'كل اللي',
  'جهزني',
  'اكتب',
);

/** Whether the answer needs much material. */
export function looksHard(question: string): boolean {
  if (question.length > LONG_QUESTION || HARD.test(question)) return true;
  if (WRITES.test(question) && PIECE_OF_WRITING.test(question)) return true;
  return HARD_AR.test(normalizeForMatch(question));
}
