// What a question says of where to search: in which kinds of records, and in what was written in which program.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { blankOut } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { NodeKind } from '../graph/vocabulary.ts';
import { arabicParts, arabicWords, padded } from '../question/arabic-phrases.ts';

const KIND_RULES: readonly { kinds: readonly NodeKind[]; english: RegExp; arabic: RegExp }[] = [
  {
    kinds: ['meeting', 'utterance', 'commitment'],
    // "The call", but not "whom do I have to call".
    english:
      /\b(?:meetings?|(?<!\b(?:to|I|we|you|he|she|they|should|must|can|will) )calls?|stand-?ups?|syncs?|1:1|one[ -]+on[ -]+one)\b/i,
    arabic: arabicParts('اجتماع', 'ميتنج', 'ميتينج', 'مكالمه'),
  },
  {
    kinds: ['note'],
    english: /\b(?:note[sd]?|(?:write|wrote|written) down|jotted)\b/i,
    arabic: arabicParts('ملاحظ', 'نوت'),
  },
  {
    kinds: ['dictation'],
    english: /\b(?:dictat\w*|what (?:did )?i (?:typed?|write|wrote)|i (?:typed|wrote)|into which apps?)\b/i,
    arabic: arabicParts('كتبت', 'املي', 'امليت'),
  },
  {
    // In a meeting, to the program, or in a note.
    kinds: ['dictation', 'note', 'meeting', 'utterance', 'commitment'],
    english: /\b(?:what (?:did )?i (?:say|said)|i said)\b/i,
    arabic: arabicParts('قلت'),
  },
  {
    kinds: ['run', 'document'],
    english:
      /\b(?:dorvane (?:did|made|do|does|done|created?|wrote|sent)|what did it make|the agent|agent runs?|automat\w*)\b/i,
    arabic: arabicParts('الوكيل', 'دورفين عمل'),
  },
  {
    kinds: ['reminder'],
    english: /\b(?:reminders?|alarms?|remind(?:ed)? me|wake me)\b/i,
    arabic: arabicParts('منبه', 'فكرني', 'تذكير', 'المنبه'),
  },
  {
    kinds: ['memory'],
    english: /\b(?:memory|what do you (?:know|remember) about me)\b/i,
    arabic: arabicParts('الذاكره', 'فاكر عني'),
  },
  {
    kinds: ['commitment', 'reminder'],
    english: /\b(?:to-?dos?|tasks?|(?:promis|commit)\w*|owe|follow[ -]?ups?)\b/i,
    arabic: arabicParts('مهام', 'وعدت', 'المطلوب'),
  },
];

/** The kinds of records that the question names, each once. */
export function namedKinds(question: string): NodeKind[] {
  const folded = normalizeForMatch(question);
  const named = KIND_RULES.filter(({ english, arabic }) => english.test(question) || arabic.test(folded));
  return [...new Set(named.flatMap(({ kinds }) => kinds))];
}

/** A program counts as named only after one of these: a question about Slack is not one about words typed in it. */
const WRITTEN_IN = String.raw`(?:in|into|on|to|from|via|using)\s+(?:(?:the|my)\s+)?`;

/** By the words under which the index knows the program. */
const APPS: readonly (readonly [key: string, names: string, arabic?: readonly string[]])[] = [
  ['gmail', 'gmail|e-?mails?', ['جيميل', 'جي ميل', 'الايميل', 'ايميل']],
  ['outlook', 'outlook'],
  ['slack', 'slack', ['سلاك']],
  ['whatsapp', 'whats ?app', ['واتساب', 'واتس']],
  ['teams', '(?:ms |microsoft )?teams'],
  ['notion', 'notion'],
  ['word', 'ms word|microsoft word|in word'],
  ['excel', 'excel'],
  ['powerpoint', 'power ?point'],
  ['chrome', 'chrome'],
  ['code', 'vs ?code|visual studio code'],
  ['cursor', 'cursor'],
  ['discord', 'discord'],
  ['telegram', 'telegram'],
  ['linkedin', 'linked ?in'],
  ['docs', 'google docs'],
  ['sheets', 'google sheets'],
];

const APP_PHRASES = APPS.map(([key, names]) => ({
  key,
  phrase: new RegExp(String.raw`\b${WRITTEN_IN}(?:${names})\b`, 'i'),
}));

const ARABIC_IN = ['في', 'ع', 'على'];
const APP_PHRASES_AR = APPS.flatMap(([key, , names = []]) => {
  const phrases = ARABIC_IN.flatMap((where) =>
    names.flatMap((name) => [`${where} ${name}`, `${where} ال${name}`]),
  );
  return phrases.length > 0 ? [{ key, phrase: arabicWords(...phrases) }] : [];
});

/** The program in which something was written or said, by its key. */
export function namedApp(question: string): string | null {
  const inEnglish = APP_PHRASES.find(({ phrase }) => phrase.test(question));
  const words = padded(question);
  return (inEnglish ?? APP_PHRASES_AR.find(({ phrase }) => phrase.test(words)))?.key ?? null;
}

/** The question without the kinds and programs that the search is already limited by. Their Arabic names stay. */
export function searchText(question: string): string {
  const phrases = [...KIND_RULES.map(({ english }) => english), ...APP_PHRASES.map(({ phrase }) => phrase)];
  return collapseSpaces(phrases.reduce(blankOut, question));
}
