// The name of a mark, a key or a layout can also be a word of the sentence: "your last period", "a new line of shoes".
import { hasArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { opensSentence, sentenceStart } from '../../../../shared/text/sentences.ts';
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';

/** How many words may stand between "the" and its noun: "the second trial period". */
const NOUN_PHRASE_REACH = 3;

/** No sentence ends in one of these, so what follows is a noun. "Is this his" is a sentence. */
const DETERMINERS = wordSet('a an the my your our their every');
/** After one of these, an Arabic name is a noun: "من غير علامة استفهام", "اكتب سطر جديد". */
const ARABIC_LEADS = wordSet(
  'في من علي عن غير بدون الي مع كل اي اكتب حط ضع ابدا تحط نسيت اول اخر هذه هذي دي تلك نفس كام كم',
);
/** What somebody has or wants, and what something is: "عندي علامة استفهام", "محتاجين سطر جديد", "المعركة كانت فاصلة" */
const ARABIC_LEAD_STEMS =
  /^(?:[يتن]?وضع|(?:اسم|عنوان)(?:[هيك]|ها|هم)$|عند|لدي|عليه|فيه|محتاج|عايز|عاوز|[يت]حتاج|كان|[يت]كون|بقي?ت?$|اصبح|[يت]عتبر)/;
/** Who writes, makes or leaves one: "يكتب سطر جديد", "لو عملت سطر جديد", but not "اللي كتبته سطر جديد" */
const WRITES_ONE =
  /^[وف]?[بهحس]?[اتين]?(?:كتب|عمل|سوي|ضيف|ضاف|حط|سيب|ساب|ترك|ضغط|دوس|داس|دس|شوف|قرا|مسح)(?:ت|تي|نا|وا?|ون|ين|ي)?$/;
/** What a program or a person does as a rule: "بيبدأ سطر جديد", "بينزل سطر جديد". "السعر نزل سطر جديد" asks for one. */
const WRITES_AS_A_RULE = /^[وف]?ب?[يتن](?:بدا|بدي|نزل|فتح|طلع|دخل|رجع|عد|لغي)(?:وا?|ون|ين|ي)?$/;
/** "كل ما يخلص فقرة جديدة", "كلما يضغط المستخدم سطر جديد" */
const AS_A_RULE = /(?:^| )(?:كل ما|كلما|كل مره)(?: \S+){1,3}$/;
/** "نقطة سطر جديد في انتظار ردك": behind a mark, spoken or written, the line ends whatever follows. */
const ENDS_A_LINE_AR =
  /\p{Script=Arabic}(?:\s+(?:نقط[ةه]|فاصل[ةه]|نقطت(?:ين|ان)|علام[ةه] (?:استفهام|تعجب))\s*|\s*[.،؟!:]\s*)$/u;
const MARK_REACH = 40;
/** What opens a line of a letter: "شكرا على وقتك سطر جديد في انتظار ردك" */
const OPENS_A_LINE_AR =
  /^\s*(?:في (?:انتظار|الختام|البداي[ةه]|النهاي[ةه]|حال)|من (?:فضلك|فضلكم|ناحي[ةه]|جه[ةه])|بعد (?:التحي[ةه]|السلام))/u;
/** "Her new line manager", "send me the new line items" */
const LINE_COMPOUND = /\bline\s+(?:managers?|management|items?)$/i;
/** "سطر جديد لوحده" */
const ALONE = /^(?:ل?(?:وحد|حال)(?:ه|ها|هم|و)|تلقاييا)$/;
const ARABIC_PREPOSITIONS = wordSet('في بين بعد قبل عند علي عن لما من الي حول تحت فوق امام جنب داخل خلال');

function isArabicNoun(before: string, next: string, name = ''): boolean {
  const lead = normalizeForMatch(before);
  const isLine = name === '';
  if (WRITES_ONE.test(lead) || (isLine && WRITES_AS_A_RULE.test(lead)) || ALONE.test(normalizeForMatch(next)))
    return true;
  // "عليه question mark" asks for one, since nobody has an English one.
  const isHeld = ARABIC_LEAD_STEMS.test(lead) && (isLine || hasArabic(name));
  return ARABIC_LEADS.has(lead) || isHeld || ARABIC_PREPOSITIONS.has(normalizeForMatch(next));
}

/** "At the end", "when it grows", "next to it": the words go on about a mark or a key instead of asking for one. */
export function tellsWhere(text: string, end: number): boolean {
  const next = wordAfter(text, end);
  return /^(?:next|when|if)$/.test(next) || hasClass(next, CLASS.PREP);
}

/**
 * Whether the name of a layout is a noun: "the new line runs to the airport", "that new line of products", "the second
 * bullet point is wrong".
 */
export function isUsedAsNoun(text: string, start: number, end: number): boolean {
  const before = wordBefore(text, start);
  const next = wordAfter(text, end);
  if (
    ENDS_A_LINE_AR.test(text.slice(Math.max(0, start - MARK_REACH), start)) ||
    OPENS_A_LINE_AR.test(text.slice(end))
  )
    return false;
  // "One bullet point per idea", "الـ new line بتاع الشنط"
  if (next === 'per' || /^الـ?$/.test(before)) return true;
  if (LINE_COMPOUND.test(`${text.slice(start, end)} ${next}`)) return true;
  if (/^(?:his|brand|each|another)$/.test(before) || DETERMINERS.has(before) || isArabicNoun(before, next))
    return true;
  if (hasClass(before, CLASS.DET) && next === 'of') return true;
  // "One new paragraph and two footnotes"
  if (before === 'one' && hasClass(next, CLASS.CONJ)) return true;
  if (hasArabic(before) && AS_A_RULE.test(normalizeForMatch(text.slice(sentenceStart(text, start), start))))
    return true;
  const goesOn = next === '' || hasClass(next, CLASS.PREP | CLASS.AUX);
  return goesOn && before !== '' && endsNounPhrase(text, start);
}

/** "Mr. Colon", "period of calm", "comma is wrong" */
export function isSubject(text: string, start: number, end: number): boolean {
  const next = wordAfter(text, end);
  const isName = /^\p{Lu}/u.test(text.slice(start)) && !opensSentence(text, start);
  return isName || next === 'of' || (hasClass(next, CLASS.AUX) && !hasClass(next, CLASS.PREP));
}

/** "It's late full stop": nobody's full stop */
const CLAUSE_WITH_IS = /^(?:it|that|he|she|there|what|who|here)['’]s$/;

/** Whether the name at `start` ends a noun phrase that began with "the", "your" and the like. */
export function endsNounPhrase(text: string, start: number): boolean {
  let at = start;
  for (let reach = 0; reach <= NOUN_PHRASE_REACH; reach++) {
    const word = wordBefore(text, at);
    if (!word) return false;
    if (CLAUSE_WITH_IS.test(word)) return false;
    if (/['’]s$/.test(word) || hasClass(word, CLASS.DET)) return true;
    if (hasClass(word, CLASS.PREP | CLASS.CONJ) && reach === 0) return !hasClass(word, CLASS.ADV);
    if (hasClass(word, CLASS.PREP | CLASS.CONJ | CLASS.PRON | CLASS.AUX | CLASS.WH | CLASS.NEG)) return false;
    at = text.slice(0, at).trimEnd().length - word.length;
  }
  return false;
}

/**
 * Whether a mark of that name could stand there: what the words around it leave open. Who says every mark may go on with
 * "في": "الساعة العاشرة فاصلة في المكتب نقطة".
 */
export function canBeMark(text: string, start: number, end: number, saysEachMark = false): boolean {
  const before = wordBefore(text, start);
  // A dictated line break ends what was said: "نقطة", and on the next line "في انتظار ردك".
  const next = saysEachMark || /^[ \t]*\n/.test(text.slice(end)) ? '' : wordAfter(text, end);
  if (isArabicNoun(before, next, text.slice(start, end))) return false;
  const governs = hasClass(before, CLASS.PREP | CLASS.CONJ) && !hasClass(before, CLASS.ADV);
  return !governs && !DETERMINERS.has(before);
}
