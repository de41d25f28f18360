// Takes out words and runs of words that were said twice by accident. Numbers are always meant as said.
import { wordForMatch } from '../../../../shared/language/arabic.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { MODALS, SUBJECT_PRONOUNS } from '../words/word-classes.ts';

const NUMBER_WORDS = wordSet(`
  zero oh one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
  eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand double triple
  صفر واحد اتنين اثنين تلاته ثلاثه اربعه خمسه سته سبعه تمانيه ثمانيه تسعه عشره`);
/**
 * No clause ends in one of these, so nobody says one twice in a row but by accident. Any other word may be meant: "so
 * so", "had had", "New York New York", "محمد محمد", "الكلام ده ده كلامك".
 */
const STUTTERED = wordSet(`
  a an the and but or if because i i'm we he she they my your our their its of to at for with from
  يعني ال الي عن مع ان انه انها لو عشان علشان لكن او ثم اللي الذي التي بتاع بتاعه بتوع`);
/**
 * No Arabic clause ends in one of these, but one can begin with them: «في في البيت أكل؟» asks whether there is food in the
 * house, and «اللي كان كان» lets bygones be bygones.
 */
const STUTTERED_INSIDE = wordSet(`
  في من علي الي بين كان كانت كنت كنا كانوا يكون تكون اكون نكون هيكون هتكون بيكون بتكون`);
const OPENS_ARABIC_CLAUSE = wordSet(`
  ما مين ايش وش شو ايه هل اللي الذي التي زي كما مهما كل كم لو اذا ان كان اكيد و بس لكن يعني طيب`);
/** Nobody stops after these when more follows: "أنا كنت أنا كنت عايز أسأل". Alone they may be said twice to insist. */
const ARABIC_MODALS = wordSet(`
  عايز عايزه عايزين عاوز عاوزه عاوزين لازم ممكن بدي بدنا ابغي ابغا نبغي ابي نبي ودي نود اود يجب اريد نريد محتاج محتاجه
  حابب حابه راح رح قال قالت قلت بس`);
/** One clause can end in these and the next begin with them: "pass it on on Monday", "I told you you were right". */
const STUTTERED_AT_FIRST = wordSet('in on by you it what where why how انا احنا');
/** "The man is is coming", but "what it is is a mess" and "the way it is is fine" */
const COPULAS = wordSet('is are was were');
const ENDS_IN_RELATIVE = new RegExp(
  String.raw`\b(?!(?:and|but|or|if|because|so|that|think|said)\b)[\w’']+ (?:${[...SUBJECT_PRONOUNS].join('|')})\s*$`,
  'i',
);
/**
 * "What are you looking for for her birthday", "how old he is is none of your business": a clause ends in one of these
 * where its noun came first.
 */
const STRANDED = wordSet('to at for with from of is are was were');
const NOUN_CAME_FIRST =
  /\b(?:what|who|whom|which|where|when|why|how|\w+ever|all|one|(?:some|any|no)(?:thing|one|body|where))\b[^.?!]*$/i;
const CLAUSE_REACH = 80;
/** "We're" and "that's", which no clause ends in. "No, I don't, don't worry" says both. */
const CONTRACTION = "(?:i|we|you|he|she|it|they|that|there|what|who|here|let)['’](?:m|s|re|ve|ll|d)";
const SHORT_CLAUSE = new RegExp(`^${CONTRACTION}$`);
/** "We should, we should wait", but "if we can we can help" */
const CLAUSE_BEGUN_AGAIN = new RegExp(
  String.raw`\b(?=[iwyhst])(?<![\p{L}\p{N}'’]|\b(?:what|as|if|how|when|where|who|whether|because)\s+)` +
    String.raw`((?:i|we|you|he|she|it|they) (?:${[...MODALS].join('|')}|think|just|have|has|had|\w+n't)),? \1(?= \p{L})`,
  'giu',
);
/** "Can you, can you bring the charger?", "Let me, let me check" */
const QUESTION_BEGUN_AGAIN = new RegExp(
  String.raw`\b((?:${[...MODALS].join('|')}) (?:i|we|you|he|she|it|they)|let me),? \1(?= \p{L})`,
  'giu',
);
/** "Is there, is there any milk left?", but not "who is he, is he your brother" */
const OPENING_BEGUN_AGAIN =
  /(?<=(?:^|[.?!\n]\s*)(?:(?:so|and|but|well|okay|ok),? )?)((?:is|are|was|were|do|does|did|have|has) (?:i|we|you|he|she|it|they|there|that|this)), \1(?= \p{L})/giu;
/** "The, the test", "it's, it's not working" */
const WORD_AGAIN = new RegExp(
  String.raw`(?<![\p{L}\p{N}'’-])(the|an?|your|our|their|we|i|he|she|they|and|but|because|${CONTRACTION})(?:, \1)+(?= \p{L})`,
  'giu',
);
/** "Tell Priya the, that the lift is fixed": no noun came. */
const ARTICLE_BROKEN_OFF =
  /(?<!\b(?:word|words|article)\s)(?<![\p{L}\p{N}'’-])the, (?=(?:that|this|these|those|an?|my|our|your|his|her|their) \p{L})/gu;
const OPENS_CLAUSE = wordSet('and but or if because so و بس لكن');

const REPEATED_ARABIC_WORD = /(?<!\S)(\p{Script=Arabic}+)(?:\s+\1(?![^\s،,.?؟!]))+/gu;
/** "يوم يوم الخميس" */
const DAY_BEGUN_AGAIN = /(?<!\S)(يوم|الساع[ةه])\s+(?=\1\s+\p{L}{3})/gu;
/** "أود، أود أن أشكركم" */
const BROKEN_OFF = /(?<!\S)(\p{Script=Arabic}+)[،,]\s+(?=\1\s+\p{L})/gu;
/** "إحنا هن إحنا هنسلم", "هن هنسلم": the verb broke off behind its prefix. */
const VERB_BROKEN_OFF =
  /(?<!\S)((?:\p{Script=Arabic}+ ){0,2})(?:[هب][نتي]|[هبح])[،,]? (?=\1((?:[هب][نتي]|[هبح]))\p{Script=Arabic}{3})/gu;
/** "أنا عايزة أقول أنا عايزة أقولك إن الشغل عجبني" */
const SAID_AGAIN_TO_THE_END =
  /(?<!\S)((?:\p{Script=Arabic}+ ){2,3}\p{Script=Arabic}{3,}) (?=\1\p{Script=Arabic}{1,3} \S)/gu;
/** "ال الميزانية" */
const ARTICLE_BEGUN_AGAIN = /(?<!\S)ال(?:[،,]|\s)+(?=ال(?:\p{L}{2}|\s+\p{L}))/gu;
const REPEATED_WORD = /(?<![\p{L}\p{N}_'’.@-])(\w+(?:['’]\w+)?)(?:\s+\1(?![\p{L}\p{N}_'’@-]))+/giu;
const TRAILING_MARKS = /(?<![^\p{L}\p{N}\p{M}])[^\p{L}\p{N}\p{M}]*$/u;

function matchForm(word: string): string {
  return /^[a-z0-9']+$/i.test(word) ? word.toLowerCase() : wordForMatch(word);
}

function isNumber(form: string): boolean {
  return /\d/.test(form) || NUMBER_WORDS.has(form);
}

export function isNumberWord(word: string): boolean {
  return isNumber(matchForm(word));
}

/** Whether a clause ends in the first of two copies, and the next one begins with the second. */
function standsTwice(form: string, before: string): boolean {
  return (
    (STRANDED.has(form) && NOUN_CAME_FIRST.test(before)) ||
    (COPULAS.has(form) && ENDS_IN_RELATIVE.test(before))
  );
}

/** Whether a word that was said twice in a row was meant once. `text` is what was said before both copies. */
export function isStutter(word: string, text = ''): boolean {
  const form = matchForm(word);
  const before = text.slice(-CLAUSE_REACH);
  if (SHORT_CLAUSE.test(form)) return true;
  if (STUTTERED.has(form) || COPULAS.has(form)) return !standsTwice(form, before);
  const last = wordBefore(before, before.length);
  if (STUTTERED_INSIDE.has(form))
    // A name: «أحمد علي علي». Nobody opens with «كنت» twice but by accident.
    return /^كنتا?$/.test(form) && last === ''
      ? true
      : word !== 'علي' && last !== '' && !OPENS_ARABIC_CLAUSE.has(matchForm(last));
  return STUTTERED_AT_FIRST.has(form) && (last === '' || OPENS_CLAUSE.has(last));
}

/** Whether no Arabic clause ends in the word. */
function isUnfinished(word: string): boolean {
  const form = matchForm(word);
  return ARABIC_MODALS.has(form) || STUTTERED.has(form) || (STUTTERED_INSIDE.has(form) && word !== 'علي');
}

export function collapseArabicRepeats(text: string): string {
  const collapsed = text.replace(REPEATED_ARABIC_WORD, (repeats, word: string, offset: number) =>
    isStutter(word, text.slice(0, offset)) ? word : repeats,
  );
  return collapsed
    .replace(BROKEN_OFF, (said, word: string) => (isUnfinished(word) ? '' : said))
    .replace(ARTICLE_BEGUN_AGAIN, '')
    .replace(VERB_BROKEN_OFF, '')
    .replace(SAID_AGAIN_TO_THE_END, '')
    .replace(DAY_BEGUN_AGAIN, (said, _, at: number) =>
      /(?:كل|في) $/.test(collapsed.slice(0, at)) ? said : '',
    );
}

/** "K A A T" and "1 A A" are being spelled; "I I think" is a stutter. */
function isSpelling(text: string, letter: string, start: number, end: number): boolean {
  if (letter === 'A' && start > 0) return true;
  return letter.length === 1 && (wordBefore(text, start).length === 1 || wordAfter(text, end).length === 1);
}

export function collapseRepeatedWords(said: string): string {
  const text = said
    .replace(CLAUSE_BEGUN_AGAIN, '$1')
    .replace(QUESTION_BEGUN_AGAIN, '$1')
    .replace(OPENING_BEGUN_AGAIN, '$1')
    .replace(WORD_AGAIN, '$1')
    .replace(ARTICLE_BROKEN_OFF, '');
  return text.replace(REPEATED_WORD, (repeats, word: string, offset: number) => {
    const end = offset + repeats.length;
    // "My my, how you've grown"
    const isMeant = isSpelling(text, word, offset, end) || text[end] === ',';
    return isStutter(word, text.slice(0, offset)) && !isMeant ? word : repeats;
  });
}

const ENDS_WITH_MARK = /[^\p{L}\p{N}\p{M}]$/u;
const SHORTEST_BEGUN_AGAIN = 2;
/** As far back a clause is read for what makes both copies meant. */
const CLAUSE_WORDS = 16;

interface RunWord {
  text: string;
  form: string;
  /** Two of these make a run that nobody says twice by chance. */
  isTelling: boolean;
}

function runWord(text: string): RunWord {
  const form = matchForm(text);
  return { text, form, isTelling: /\p{L}{3}/u.test(form) && !NUMBER_WORDS.has(form) };
}

/** "It's in the in the top drawer": the first copy breaks off where no clause ends, but not in "you and you and you". */
function isBegunAgain(words: readonly RunWord[], start: number, length: number): boolean {
  const first = words[start]?.form ?? '';
  const last = words[start + length - 1]?.form ?? '';
  const next = words[start + 2 * length]?.form;
  if (!next || next === first || endsWithMark(words[start + 2 * length - 1])) return false;
  const run = words.slice(start, start + length);
  if (run.some(({ text, form }) => isNumber(form) || /^(?!I$)\p{Lu}$/u.test(text))) return false;
  // "If you if you see him"
  if (SUBJECT_PRONOUNS.has(last) && OPENS_CLAUSE.has(first)) return true;
  if (ARABIC_MODALS.has(last) || STUTTERED_INSIDE.has(last)) return true;
  const end = start + length - 1;
  const before = words.slice(Math.max(0, end - CLAUSE_WORDS), end).map(({ text }) => text);
  // "How old is he, is he ten?"
  if (COPULAS.has(first) && SUBJECT_PRONOUNS.has(last) && NOUN_CAME_FIRST.test(before.join(' ')))
    return false;
  return !STUTTERED_AT_FIRST.has(last) && isStutter(last, before.join(' '));
}

function endsWithMark(word: RunWord | undefined): boolean {
  return ENDS_WITH_MARK.test(word?.text ?? '');
}

function isSaidAgain(words: readonly RunWord[], start: number, length: number): boolean {
  for (let at = start; at < start + length; at++) {
    const form = words[at]?.form;
    if (!form || form !== words[at + length]?.form) return false;
  }
  return true;
}

function isTellingRun(words: readonly RunWord[], start: number, length: number): boolean {
  let telling = 0;
  for (let at = start; at < start + length; at++) telling += words[at]?.isTelling ? 1 : 0;
  return telling >= 2;
}

/** The length of the longest run that starts at `start` and is said again at once; 0 when there is none. */
function repeatLength(words: readonly RunWord[], start: number, shortest: number, longest: number): number {
  const most = Math.min(longest, Math.floor((words.length - start) / 2));
  for (let length = most; length >= SHORTEST_BEGUN_AGAIN; length--) {
    // "Where are you? Where are you going?"
    const endsSentence = /[.?!]$/.test(words[start + length - 1]?.text ?? '');
    if (endsSentence || !isSaidAgain(words, start, length)) continue;
    const isRepeat =
      isBegunAgain(words, start, length) ||
      (length >= shortest && isTellingRun(words, start, length) && !closesClause(words, start, length));
    // "إن شاء الله إن شاء الله"
    if (isRepeat && !words.slice(start, start + length).some(({ form }) => form === 'الله')) return length;
  }
  return 0;
}

/** "Not the yellow pipe, the yellow pipe is gas": the first copy ends what was said, and the second begins anew. */
function closesClause(words: readonly RunWord[], start: number, length: number): boolean {
  if (!endsWithMark(words[start + length - 1])) return false;
  // "We are number one, we are number one!"
  const opens = start === 0 || endsWithMark(words[start - 1]);
  return !opens || endsWithMark(words[start + 2 * length - 1]);
}

/** Removes the second copy of a run of words said twice in a row. Run lengths count words. */
export function collapseRepeatedRuns(
  text: string,
  shortest = 3,
  longest = 12,
): { text: string; removed: string[] } {
  const removed: string[] = [];
  const collapseLine = (line: string) => {
    const words = line.split(/ +/).map(runWord);
    for (let start = 0; start < words.length;) {
      const length = repeatLength(words, start, shortest, longest);
      if (length === 0) {
        start++;
        continue;
      }
      const copy = words.splice(start + length, length).map(({ text }) => text);
      removed.push(copy.join(' '));
      // The sentence goes on from the second copy, so its punctuation is the one that counts.
      const last = words[start + length - 1];
      const marks = TRAILING_MARKS.exec(copy.at(-1) ?? '')?.[0] ?? '';
      if (last) last.text = last.text.replace(TRAILING_MARKS, () => marks);
    }
    return words.map(({ text }) => text).join(' ');
  };
  return { text: text.split('\n').map(collapseLine).join('\n'), removed };
}
