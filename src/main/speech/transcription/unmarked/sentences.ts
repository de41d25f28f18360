// Finds the sentences of an English dictation that the recogniser wrote without a single mark. One ends where the words so
// far are a whole clause, and the next can only open another: "… in nile street | the drilling starts before six". In
// doubt it goes on.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isOne, isSeveral } from '../../../language/text/repair/noun-count.ts';
import { isNumberWord } from '../../../language/text/tidy/repeats.ts';
import { DESCRIBING_WORDS } from '../../../language/text/words/describing-words.ts';
import { isParticiple, isPast } from '../../../language/text/words/irregular-verbs.ts';
import { CLASS, hasClass } from '../../../language/text/words/word-classes.ts';
import { canBeAdjective, canBeVerb } from '../../../language/text/words/word-forms.ts';

interface Word {
  form: string;
  /** "I'm" is "i" with a verb. */
  contracted?: boolean;
  /** That verb is a form of "be". */
  isBe?: boolean;
}

type Opening = 'pronoun' | 'noun' | 'question' | 'order';

const SUBJECTS_ONLY = wordSet('i we he she they');
/** These are also what a verb is about: "call you", "tell everyone". */
const EITHER = wordSet(
  'you it there this that these those mine everyone everybody everything nobody nothing someone somebody something anybody',
);
const DETERMINERS = wordSet(
  'the a an my our your his her their its these those some many most several all both every no',
);
/** What the object of a verb opens with */
const OBJECTS = wordSet(
  'me him her us them it you this that these those the a an my our your his their its some any',
);
const FORMS_OF_BE = wordSet('am is are was were isnt arent wasnt werent');
const ADVERBS = wordSet(`
  also already always never ever often usually still sometimes really only just even probably definitely finally now then not`);
/** They close a sentence rather than open one. */
const TIMES = wordSet(`
  today tomorrow yesterday tonight now then again here there home soon later early late already too anyway instead
  once twice alone together`);
const SUBORDINATES = wordSet(
  'when if because although though while since once as until unless whenever after before',
);
/** What opens a clause with a verb of its own */
const OPENS_CLAUSE = wordSet('if when because although while where who which what how whether');
/** "I think | he knows" is one sentence, and so are "sure you can" and "the fact he knows". */
const TAKES_CLAUSE = wordSet(`
  think thought know knew known hope guess believe say said feel felt hear heard see saw seen suppose wish mean meant tell
  told promise remember forget forgot realise realize notice swear bet show worry wonder ask understand understood decide
  imagine pretend explain admit agree claim insist suggest doubt expect fear figure reckon learn discover reveal dream warn
  remind convince inform mention prove confirm report announce predict argue estimate conclude ensure find found let make
  made seem look sound declare assure deny state note assume trust presume gather suspect recommend propose request fancy
  wager appear dare read check
  sure glad sorry afraid happy sad certain aware convinced proud surprised confident lucky worried positive upset delighted
  pleased grateful determined so such than as like idea proof fact only every each whatever whoever whenever
  wherever however no not either neither maybe perhaps what`);
/** "Tell him he can", "tell me where it is" */
const TELLS = wordSet(
  'tell told ask show promise remind convince warn assure inform teach bet let make made help',
);
/** Verbs whose form in -ing is rare */
const STATES = wordSet('need want love like seem owe own cost know belong mean');
/** "The way we met", "every time he calls", but "I ran out of time" */
const JOINS_CLAUSE = /^(?:way|time|moment|minute|second|reason|day)$/;
const PERSON =
  /(?:man|men|girl|boy|guy|lady|people|person|child|children|friend|one|body|those|..(?:er|or|ist|ian)s?)$/;
/** "Then I'll go", "after that we lost touch" */
const LEADS_IN = wordSet(`
  then yes yeah no oh maybe perhaps anyway sorry okay ok also unfortunately luckily hopefully fortunately after-that of-course
  at-least at-first in-fact for-now before-that since-then so-far by-then`);

function read(word: string): Word {
  const [, stem = '', ending = ''] = /^(.+?)['’](m|s|re|ve|ll|d)$/i.exec(word) ?? [];
  if (/^(?:i|we|he|she|they|you|it|there|that|what|who|where|how|here|let)$/i.test(stem))
    return { form: stem.toLowerCase(), contracted: true, isBe: /^(?:m|s|re)$/i.test(ending) };
  return { form: word.toLowerCase().replace(/['’]/g, '') };
}

/** Whether one of the plain forms that a word may come from is among these. */
function comesFrom(form: string, isMeant: (stem: string) => boolean): boolean {
  const withoutEnding = form.replace(/(?:ed|es|s|d|ing)$/, '');
  const stems = [form, withoutEnding, `${withoutEnding}e`, form.replace(/ied$|ies$/, 'y')];
  return [...stems, withoutEnding.replace(/(.)\1$/, '$1')].some(isMeant);
}
const takesClause = (form: string) => comesFrom(form, (stem) => TAKES_CLAUSE.has(stem));

const isSubject = (form: string) => SUBJECTS_ONLY.has(form) || EITHER.has(form);
const isAuxiliary = (form: string) =>
  hasClass(form, CLASS.AUX) && !hasClass(form, CLASS.PRON | CLASS.PREP) && !/^be|ing$/.test(form);
const isPastVerb = (form: string) => isPast(form) || isParticiple(form);
const isPlainVerb = (form: string) => canBeVerb(form) || STATES.has(form);
const isThirdPerson = (form: string) => /[^s]s$/.test(form) && comesFrom(form, isPlainVerb);
const isVerb = (form: string) =>
  isAuxiliary(form) || isPastVerb(form) || isPlainVerb(form) || isThirdPerson(form);

/** "The plans", which may go on as "the plans they made" */
const mayBeThing = (form: string) =>
  !TIMES.has(form) &&
  !DESCRIBING_WORDS.has(form) &&
  !canBeAdjective(form) &&
  !hasClass(form, CLASS.PREP) &&
  (/thing$|^all$/.test(form) || !(hasClass(form, CLASS.PRON) || /(?:ly|ing)$/.test(form)));

class Dictation {
  readonly words: readonly Word[];

  constructor(text: readonly string[]) {
    this.words = text.map(read);
  }

  #form(at: number): string {
    return this.words[at]?.form ?? '';
  }

  /** "Did not speak", "she cried", but not "a cry", "is slow" or "is broken" */
  #isUsedAsVerb(at: number): boolean {
    const [form, before] = [this.#form(at), this.#form(at - 1)];
    if (hasClass(before, CLASS.DET) || DESCRIBING_WORDS.has(before)) return false;
    if (FORMS_OF_BE.has(before) || before === 'been' || form.endsWith('ing')) return form.endsWith('ing');
    const isLed = isAuxiliary(before) || ADVERBS.has(before) || isSubject(before) || before === 'to';
    return isVerb(form) && (isLed || isPastVerb(form));
  }

  /** Whether what the verb behind this subject asks for is missing: "the plans they made", "the space you are parking in". */
  #hasGap(subject: number): boolean {
    let at = subject + 1;
    let isBe = this.words[subject]?.isBe === true;
    for (; isAuxiliary(this.#form(at)) || ADVERBS.has(this.#form(at)); at++)
      isBe = FORMS_OF_BE.has(this.#form(at)) || (isBe && ADVERBS.has(this.#form(at)));
    // "He is ill", "they are in the garden"
    if (isBe && this.#form(at) && !this.#form(at).endsWith('ing')) return false;
    do at += this.#form(at + 1) === 'to' ? 2 : 1;
    while (
      hasClass(this.#form(at), CLASS.PREP) ||
      ADVERBS.has(this.#form(at)) ||
      this.#form(at - 1) === 'to'
    );
    const next = this.#form(at);
    return !next || (!OBJECTS.has(next) && (isAuxiliary(next) || SUBJECTS_ONLY.has(next)));
  }

  /** Where the verb of a subject that opens with an article may stand: "the man in the shop says". */
  #verbBehind(at: number): number {
    if (isAuxiliary(this.#form(at + 1))) return at + 1;
    let isBehindRelative = false;
    for (let place = at + 2; place < at + 9; place++) {
      const [before, form] = [this.#form(place - 1), this.#form(place)];
      if (/^(?:who|that|which)$/.test(form)) {
        // "The ones who stay work on the farms"
        if (isSubject(this.#form(++place))) return -1;
        isBehindRelative = true;
        continue;
      }
      const isOther = DETERMINERS.has(form) && !hasClass(before, CLASS.PREP);
      if (!form || isSubject(form) || isOther || (hasClass(form, CLASS.CONJ) && !hasClass(form, CLASS.ADV)))
        return -1;
      if (hasClass(before, CLASS.DET | CLASS.PREP) || DESCRIBING_WORDS.has(before)) continue;
      if (isAuxiliary(form)) return isSubject(this.#form(place + 1)) ? -1 : place;
      const isPlain = (isSeveral(before) || isBehindRelative) && isPlainVerb(form);
      if (isPlain || isPastVerb(form) || isThirdPerson(form)) return place;
    }
    return -1;
  }

  /** "Please bring", "thank you", "let me know", "don't wait up", "have a nice day" */
  #isOrder(at: number): boolean {
    const [before, form, next, third] = [-1, 0, 1, 2].map((place) => this.#form(at + place)) as string[];
    if (form === 'please' || form === 'dont')
      return isPlainVerb(next ?? '') && !isSubject(before ?? '') && !isSeveral(before ?? '');
    return (
      form === 'thanks' ||
      (form === 'let' && this.words[at]?.contracted === true) ||
      /^(?:thank you|let me know|have a (?:good|nice|great|lovely|safe))\b/.test(`${form} ${next} ${third}`)
    );
  }

  /** "Can you", "does anybody", "what time does it", "which one did you" */
  #isQuestion(at: number): boolean {
    const [form, next] = [this.#form(at), this.#form(at + 1)];
    // "The drain is the problem", "do it now"
    const mayLink = /^(?:do|have|has|had)$/.test(form) || FORMS_OF_BE.has(form);
    if (isAuxiliary(form))
      return (
        this.#form(at + 2) !== '' &&
        (SUBJECTS_ONLY.has(next) ||
          next === 'you' ||
          (!mayLink && (EITHER.has(next) || DETERMINERS.has(next)) && !/^an?$/.test(next)))
      );
    if (!/^(?:who|what|where|when|why|how|which)$/.test(form)) return false;
    if (this.words[at]?.contracted) return true;
    // "How long will it take", but "where democracy was invented"
    const places = /^(?:what|how|which)$/.test(form) ? [1, 2, 3, 4] : [1];
    const verb = places.find((place) => isAuxiliary(this.#form(at + place))) ?? 0;
    const asked = this.words.slice(at + 1, at + verb);
    // "What I need is sleep", "what matters is the price"
    const isStatement = asked.some(
      (other) =>
        isSubject(other.form) ||
        DETERMINERS.has(other.form) ||
        isThirdPerson(other.form) ||
        isPastVerb(other.form),
    );
    return verb > 0 && !isStatement && this.#form(at + verb + 1) !== '';
  }

  /** What may open a sentence here. */
  #opening(at: number): Opening | undefined {
    const [before, form, next] = [this.#form(at - 1), this.#form(at), this.#form(at + 1)];
    if (!next) return undefined;
    if (this.#isOrder(at)) return 'order';
    if (this.#isQuestion(at)) return 'question';
    if (SUBJECTS_ONLY.has(form) || (EITHER.has(form) && this.words[at]?.contracted)) return 'pronoun';
    if (EITHER.has(form)) {
      const verb = ADVERBS.has(next) ? this.#form(at + 2) : next;
      const hasVerb = form === 'you' ? isPlainVerb(verb) : isThirdPerson(verb) || isPastVerb(verb);
      if (isAuxiliary(verb) || (hasVerb && !this.#isUsedAsVerb(at - 1) && !hasClass(before, CLASS.PREP)))
        return 'pronoun';
    }
    // "A word of english | my teacher put me": two things in a row are not of one clause.
    if (DETERMINERS.has(form)) return this.#verbBehind(at) > 0 ? 'noun' : undefined;
    const isPredicate = FORMS_OF_BE.has(this.#form(at - 2)) || /^(?:too|very|so)$/.test(this.#form(at - 2));
    const isDescribed = DESCRIBING_WORDS.has(before) && !isPredicate;
    const opensNoun = isSeveral(form)
      ? !isDescribed && !before.endsWith('ing') && !isNumberWord(before)
      : isOne(form) && TIMES.has(before);
    return opensNoun && isAuxiliary(next) ? 'noun' : undefined;
  }

  /** Whether a sentence may end in this word, before one that opens so. */
  #canEnd(at: number, opening: Opening): boolean {
    const { form, contracted } = this.words[at] ?? { form: '' };
    if (contracted || SUBJECTS_ONLY.has(form) || /^(?:this|that)$/.test(form)) return false;
    // "But now | I'm late" belongs together.
    if (TIMES.has(form) || /^(?:please|me|him|her|them|us|it|you|mine|yours|one|.*sel(?:f|ves))$/.test(form))
      return !/^(?:and|but|or|so)$/.test(this.#form(at - 1));
    // "The fifth of may"
    if (isAuxiliary(form)) return form === 'may' && hasClass(this.#form(at - 1), CLASS.PREP);
    // "Come in | we are nearly ready", but "in the morning"
    if (hasClass(form, CLASS.PREP))
      return hasClass(form, CLASS.ADV) && opening !== 'noun' && !EITHER.has(this.#form(at + 1));
    return !ADVERBS.has(form) && !hasClass(form, CLASS.DET | CLASS.CONJ | CLASS.WH | CLASS.NEG);
  }

  /** Whether these words hold a whole clause. */
  isComplete(start: number, end: number): boolean {
    const opener = this.words.findLastIndex(({ form }, at) => {
      // "I think that similar branches", but "moved that sofa"
      const opens = form === 'that' ? takesClause(this.#form(at - 1)) : OPENS_CLAUSE.has(form);
      return opens && at > start && at < end;
    });
    const clause = this.words.slice(opener < 0 ? start : opener + 1, end);
    if (isAuxiliary(clause[0]?.form ?? '')) return clause.length > 2;
    return clause.some(({ form, contracted }, at) => {
      const [before = '', next = ''] = [clause[at - 1]?.form, clause[at + 1]?.form];
      if (!next && !SUBJECTS_ONLY.has(before))
        return isPastVerb(form) && !hasClass(before, CLASS.DET | CLASS.PREP);
      if (contracted || isAuxiliary(form) || /^(?:please|thank|thanks|let)$/.test(form)) return true;
      const isBeforeObject = OBJECTS.has(next) || hasClass(next, CLASS.PREP);
      // "Who sells roses"
      if (at === 0 && opener >= 0 && (isThirdPerson(form) || isPastVerb(form))) return true;
      if (at === 0) return isPlainVerb(form) && !hasClass(form, CLASS.PREP | CLASS.CONJ) && isBeforeObject;
      if (SUBJECTS_ONLY.has(before) || before === 'you') return isVerb(form) || ADVERBS.has(form);
      if (isSeveral(before) && isPlainVerb(form)) return isBeforeObject || DESCRIBING_WORDS.has(next);
      return !hasClass(before, CLASS.DET | CLASS.PREP) && (isPastVerb(form) || isThirdPerson(form));
    });
  }

  /** Whether a sentence that began at `start` ends before this word. */
  endsBefore(at: number, start: number): boolean {
    const isLedIn = LEADS_IN.has(this.#form(at)) && !hasClass(this.#form(at - 1), CLASS.PREP | CLASS.CONJ);
    const lead = LEADS_IN.has(`${this.#form(at)}-${this.#form(at + 1)}`) ? 2 : Number(isLedIn);
    const opening = this.#opening(at + lead);
    if (!opening || !this.#canEnd(at - 1, opening) || !this.isComplete(start, at)) return false;
    return opening === 'order' || !this.#goesOn(at, at + lead, opening);
  }

  /** Whether what opens here belongs to the words before it: "I think | he knows", "the plans | they made". */
  #goesOn(at: number, opener: number, opening: Opening): boolean {
    const [before, earlier] = [this.#form(at - 1), this.#form(at - 2)];
    const form = this.#form(opener);
    const isTold =
      /^(?:me|him|her|us|them|you|it)$/.test(before) && comesFrom(earlier, (stem) => TELLS.has(stem));
    if (opening === 'question') {
      const isRelative =
        (form === 'who' && PERSON.test(before)) || (form === 'which' && this.#form(opener + 1) !== 'one');
      return !isAuxiliary(form) && (isTold || isRelative || takesClause(before));
    }
    const isDefinite = hasClass(earlier, CLASS.DET) || DESCRIBING_WORDS.has(earlier);
    if (JOINS_CLAUSE.test(before) && isDefinite && !/^(?:th(?:is|at)|an?|one)$/.test(earlier)) return true;
    // "What you said | you were right"
    const isWhole = isSubject(earlier) && /^(?:what|than|as)$/.test(this.#form(at - 3));
    if (isTold || (takesClause(before) && !isWhole)) return true;
    if (opening === 'pronoun') {
      const isRelative = form === 'that' && !this.words[opener]?.contracted;
      return mayBeThing(before) && (isRelative || (form !== 'it' && this.#hasGap(opener)));
    }
    const verb = this.#verbBehind(opener);
    const isSure = isAuxiliary(this.#form(verb)) && verb <= opener + 2;
    return (!isSure && this.#isUsedAsVerb(at - 1)) || (mayBeThing(before) && this.#hasGap(verb - 1));
  }
}

interface Sentence {
  start: number;
  end: number;
  /** Not so for "double glazing in the back bedroom" */
  isWhole: boolean;
}

export function findSentences(text: readonly string[]): Sentence[] {
  const dictation = new Dictation(text);
  const starts = [0];
  let start = 0;
  /** "When I was ten we moved": the first clause has no end of its own. */
  let owes = SUBORDINATES.has(dictation.words[0]?.form ?? '');
  for (let at = 1; at < text.length; at++) {
    if (!dictation.endsBefore(at, start)) continue;
    if (!owes) starts.push(at);
    owes = false;
    start = at;
  }
  return starts.map((first, index) => {
    const end = starts[index + 1] ?? text.length;
    return { start: first, end, isWhole: dictation.isComplete(first, end) };
  });
}
