// Whether a sentence carries on the conversation before it, or starts something new.
import { hasArabic, normalizeForMatch, withoutArticle } from '../../language/arabic.ts';
import { splitWords } from '../../text/strings.ts';
import { timesIn } from '../../times/grammar/said-time.ts';
import { anyOf, wordSet } from '../../text/word-sets.ts';
import { interjectionKind } from './answers.ts';
import { openingOf, type RequestOpening } from './request-openings.ts';

/** With no more words than these, a request is about what is in hand: "Sam", "what time?", "translate to French". */
const SHORT: Record<RequestOpening['kind'], number> = { elsewhere: 1, question: 2, anything: 3 };
const RESULT_CHARS_COMPARED = 2000;

const CARRIES_ON = new RegExp(
  String.raw`^(?:hmm+|${anyOf(`okay, ok, so, and, but, also, then, now, no, nope, not, yes, yeah, yep, wait, actually, oh,
    right, great, thanks, thank you, cool, well, alright, sure, instead, rather, why, what about, how about, one more,
    can you also, could you also, and also`)})\b`,
);

const CARRIES_ON_AR = /^(?:طيب|طب|يعني|لا|اه|ايوه|بس|ليه|لماذا)(?= |$)/;

const POINTS_BACK = new RegExp(
  String.raw`\b${anyOf(`it, its, it's, that, that's, this, these, those, them, they, their, she, he, her, him, his,
    the same, same one, again, instead, as well, too, another, the other, the others, the first, the second, the last,
    which one, you said, you found, you just, you meant, you mean, you wrote, you did, your answer, the answer,
    the result, the results, the list, the summary, the link, the video, the file, the page, more of, what you`)}\b`,
);

/** An "it" that stands for nothing. */
const EMPTY_IT = new RegExp(
  String.raw`\b(?:what (?:time|day) is it|is it ${anyOf('raining, sunny, cold, hot, late, open')}|` +
    String.raw`(?:it's|it is) ${anyOf('raining, sunny, cold, hot, late, early, time')})\b`,
  'g',
);

const POINTS_BACK_AR = wordSet(
  'ده دي دا دول هذا هذه هذي ذلك تلك كمان برضو برضه تاني ثاني وكمان وده ودي نفس الاول التاني النتيجه النتايج الملخص نسخه تخلص تخلصي تنتهي',
);
const IN_A_WHILE_AR = /(?<!\S)كمان (?=\d|نص|ربع|(?:\S+ )?(?:ساع|دق[يا]|يوم|[ات]يام|اسبوع|شهر))/g;

/** "This song", said while nothing has come of the task yet, is on the screen or in the air, not in the conversation. */
const THING_IN_SIGHT = new RegExp(
  String.raw`\b(?:this|that|these|those)\s+(?!one\b|way\b|time\b|too\b|now\b|please\b|instead\b)[a-z]+[.!?]*$|` +
    String.raw`(?<!\S)(?:ال\S+ (?:اللي \S+ )?(?:ده|دي|دا|دول)|(?:هذا|هذه|هذي) ال\S+)(?!\S)`,
  'g',
);

const SOMETHING_ELSE = new RegExp(
  String.raw`\b${anyOf(`new task, new question, new thing, new one, something else, something different,
    a different thing, a different question, a different task, start over, start fresh, start a new, forget that,
    forget it, forget about that, forget about it, unrelated, separate, separately, another task, different topic,
    change of subject`)}\b`,
);

const STOPWORDS =
  wordSet(`the and for you your with that this from have what when where which will would could should
  about there their they them then than into just like know want need make does done please okay yeah right really also
  some more very much many thing things something anything nothing being been were was are is can cant dont didnt doesnt
  not now how why who its it's i'm im me my mine our out get got going gonna wanna let lets say said tell told here over
  under after before again only even still well good great thanks thank sure maybe mean means
  علي الي اللي عايز عاوز ممكن عشان هذا هذه كان شيء حاجه شويه بعد قبل كده لما يوم ساعه بكره النهارده`);

/** "Add a slide about prices" is meant for what is being made. */
const ADDS_A_PART = new RegExp(
  String.raw`^(?:(?:add|include|insert|put in)\s+(?:an?|another|one more|some|\S+ more)\s+(?:\S+\s+)?` +
    String.raw`(?:slide|page|section|paragraph|chart|table|column|row|chapter|picture|photo|title|line|scene)s?\b|` +
    String.raw`(?:ضيفي?|زودي?|زيدي?|اضفي?|حطي?)\s+(?:صفح|شريح|سلايد|فقر|جدول|عمود|صف|قسم|فصل|صور|عنوان|سطر|مشهد|ان[هي]?ا? ))`,
);

function words(text: string): string[] {
  return splitWords(normalizeForMatch(text.toLowerCase()));
}

function contentWords(text: string): Set<string> {
  const shortest = (word: string) => (/^\d+$/.test(word) ? 2 : hasArabic(word) ? 3 : 4);
  const plain = words(text)
    .filter((word) => !STOPWORDS.has(word))
    .map(withoutArticle);
  return new Set(plain.filter((word) => word.length >= shortest(word)));
}

export interface Conversation {
  task: string;
  /** Empty while the task goes on. */
  result: string;
  /** It ran by itself, at its time. Once that is over, only what takes it up or points back is said to it. */
  scheduled?: boolean;
}

function pointsBack({ request, sendsIt }: Omit<RequestOpening, 'kind'>, { result }: Conversation): boolean {
  const said = result ? request : request.replace(THING_IN_SIGHT, ' ').replace(IN_A_WHILE_AR, ' ');
  return (
    sendsIt ||
    POINTS_BACK.test(said.replace(EMPTY_IT, ' ')) ||
    splitWords(normalizeForMatch(said)).some((word) => POINTS_BACK_AR.has(word))
  );
}

function sharesWords(said: string, { task, result }: Conversation): boolean {
  const earlier = contentWords(`${task} ${result.slice(0, RESULT_CHARS_COMPARED)}`);
  return [...contentWords(said)].some((word) => earlier.has(word));
}

/** "Order two", "book for Friday": what to order was said before. But «صحيني بكرة» says whom to wake. */
function namesNothing(request: string): boolean {
  const [verb = '', ...others] = words(request);
  const rest = others.join(' ');
  const [time] = timesIn(rest);
  return !verb.endsWith('ني') && time?.start === 0 && time.end === rest.length;
}

export function continuesConversation(sentence: string, context: Conversation | null | undefined): boolean {
  const said = sentence.trim().toLowerCase();
  if (!said || !context?.task.trim()) return false;
  const isWorking = !context.result;
  const wasAsked = isWorking || !context.scheduled;
  // "Forget it" is said to the work that goes on.
  if (isWorking && interjectionKind(said) !== 'steer') return true;
  if (SOMETHING_ELSE.test(said)) return false;
  const opening = openingOf(said);
  if (!opening && wasAsked) return true;
  const { request, kind, sendsIt } = opening ?? { request: said, kind: 'anything', sendsIt: false };
  if (words(request).length <= SHORT[kind]) return true;
  if (isWorking && ADDS_A_PART.test(normalizeForMatch(request))) return true;
  // To work that goes on, "okay" and "so" say nothing. After it has ended, they take it up.
  if (!isWorking && (CARRIES_ON.test(said) || CARRIES_ON_AR.test(normalizeForMatch(said)))) return true;
  return (
    pointsBack({ request, sendsIt }, context) ||
    (wasAsked && (sharesWords(said, context) || namesNothing(request)))
  );
}
