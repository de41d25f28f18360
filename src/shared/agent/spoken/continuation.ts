// Whether a sentence carries on the conversation before it, or starts something new.
import { hasArabic, normalizeForMatch } from '../../language/arabic.ts';
import { splitWords } from '../../text/strings.ts';
import { anyOf, wordSet } from '../../text/word-sets.ts';

const SHORT_SENTENCE_WORDS = 3;
const RESULT_CHARS_COMPARED = 2000;

const CARRIES_ON = new RegExp(
  String.raw`^(?:hmm+|${anyOf(`okay, ok, so, and, but, also, then, now, no, nope, not, yes, yeah, yep, wait, actually, oh,
    right, great, thanks, thank you, cool, well, alright, sure, instead, rather, why, what about, how about, one more,
    can you also, could you also, and also`)})\b`,
);

const POINTS_BACK = new RegExp(
  String.raw`\b${anyOf(`it, its, it's, that, that's, this, these, those, them, they, their, she, he, her, him, his,
    the same, same one, again, instead, as well, too, another, the other, the others, the first, the second, the last,
    which one, you said, you found, you just, you meant, you mean, you wrote, you did, your answer, the answer,
    the result, the link, the video, the file, the page, more of, what you`)}\b`,
);

/** An "it" that stands for nothing. */
const EMPTY_IT = new RegExp(
  String.raw`\b(?:what (?:time|day) is it|is it ${anyOf('raining, sunny, cold, hot, late, open')}|` +
    String.raw`(?:it's|it is) ${anyOf('raining, sunny, cold, hot, late, early, time')})\b`,
  'g',
);

const POINTS_BACK_AR = wordSet(
  normalizeForMatch(`ده دي دا دول هذا هذه هذي ذلك تلك كمان برضو برضه تاني ثاني طيب طب يعني لا اه ايوه بس وكمان وده ودي
    نفس الاول التاني ليه لماذا`),
);

const SOMETHING_ELSE = new RegExp(
  String.raw`\b${anyOf(`new task, new question, new thing, new one, something else, something different,
    a different thing, a different question, a different task, start over, start fresh, start a new, forget that,
    forget it, forget about that, forget about it, unrelated, separate, separately, another task, different topic,
    change of subject`)}\b`,
);

const LEAD_IN = anyOf(
  'please, hey dorvane, dorvane, can you, could you, would you, i want you to, i need you to, go and, just',
);
const STANDS_ALONE = new RegExp(
  String.raw`^(?:${LEAD_IN}[,\s]+)*${anyOf(`open, play, pause, resume, send, write, email, message, text, call, find,
    search, look up, google, create, make, set, remind, schedule, book, turn, go to, launch, start, close, download,
    install, translate, summarise, summarize, read, show, tell me, check, draft, reply, post, publish, delete, remove,
    add, put, move, copy, rename, order, buy, what's, what is, what are, what was, what were, what time, who, where,
    when, how much, how many, how do, how does, how to, how long`)}\b`,
);

const STOPWORDS =
  wordSet(`the and for you your with that this from have what when where which will would could should
  about there their they them then than into just like know want need make does done please okay yeah right really also
  some more very much many thing things something anything nothing being been were was are is can cant dont didnt doesnt
  not now how why who its it's i'm im me my mine our out get got going gonna wanna let lets say said tell told here over
  under after before again only even still well good great thanks thank sure maybe mean means`);

function words(text: string): string[] {
  return splitWords(normalizeForMatch(text.toLowerCase()));
}

function contentWords(text: string): Set<string> {
  const shortest = (word: string) => (/^\d+$/.test(word) ? 2 : hasArabic(word) ? 3 : 4);
  return new Set(words(text).filter((word) => word.length >= shortest(word) && !STOPWORDS.has(word)));
}

export interface Conversation {
  task: string;
  result: string;
}

export function continuesConversation(sentence: string, context: Conversation | null | undefined): boolean {
  const said = sentence.trim().toLowerCase();
  if (!said || !context?.task.trim() || SOMETHING_ELSE.test(said)) return false;
  const saidWords = words(said);
  if (saidWords.length <= SHORT_SENTENCE_WORDS || CARRIES_ON.test(said)) return true;
  if (POINTS_BACK.test(said.replace(EMPTY_IT, ' ')) || saidWords.some((word) => POINTS_BACK_AR.has(word)))
    return true;
  const earlier = contentWords(`${context.task} ${context.result.slice(0, RESULT_CHARS_COMPARED)}`);
  return [...contentWords(said)].some((word) => earlier.has(word)) || !STANDS_ALONE.test(said);
}
