// A rising voice makes the recogniser end a statement with a question mark, and a falling one a question with a full stop.
// Both are put right where the words are sure.
import { NON_LATIN_LETTER } from '../../../../shared/language/scripts.ts';
import { opensSentence, sentenceStart } from '../../../../shared/text/sentences.ts';
import { trailingRun, trimBothOf } from '../../../../shared/text/spacing.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import type { IsSaidEnd } from '../format/said-ends.ts';
import { readSentence, type Reading } from '../language/reading.ts';

const LONGEST_RECORDED = 60;

const LEAD_IN = anyOf(`
  so, wait, hang on, hold on, wow, and, but, or, ok, okay, well, then, now, yeah, yes, no, oh, hey, hi, like, i mean,
  actually, basically, just, um, uh, er`);
const SUBJECT = anyOf(`
  i, you, we, they, he, she, it, there, that, this, these, those, the, your, my, our, their, his, her, its, anyone, anybody,
  everyone, everybody, somebody, someone`);
const TAG = anyOf(`
  right, correct, yeah, yes, no, ok, okay, huh, eh, agreed, deal, or not, or what, innit, you know, then`);
/** "Do the dishes" and "have a nice day" tell somebody to. */
const ASKS = new RegExp(
  String.raw`^(?:(?:who|whom|whose|what|when|where|why|how|which)(?! ${SUBJECT}\b)|(?:do|have)(?:n['’]t)? (?:i|you|we|they)|(?:is|are|was|were|am|does|did|can|could|will|would|shall|should|may|might|must|has|had|ain|won)(?:n?['’]t)? ${SUBJECT})\b`,
  'i',
);
/** An order names whom or what it is about: "send me the file", "call her", but "want some tea" and "call you later" ask. */
const ORDER = String.raw`${anyOf(`
  send, tell, give, call, take, make, put, bring, write, check, read, open, close, turn, use, try, ask, keep,
  show, sign, add, remind, forward, text, email, leave, pass, wait for, look at, come to, go to`)} ${anyOf(`
  me, him, her, it, us, them, this, these, those, the, a, an, my, our, your, his, their, one, two, three`)}`;
const TELLS = new RegExp(
  `^(?:${[
    'please (?!can|could|may|is|are)\\w+',
    ORDER,
    "let (?:me|us|him|her|them|it)\\b|let['’]s",
    'thanks|thank you',
    'what an? ',
    "(?:don['’]t|do not) (?!you|we|they|i\\b)\\w+",
    "(?:i|we)(?: \\w+| don['’]t| do not| am|['’]m)?? (?:think|know|knew|hope|guess|believe|suppose|wonder|sure)\\b(?! (?:if|whether) (?:you|we|i) (?:can|could))",
  ].join('|')})`,
  'i',
);

/**
 * "What time does it open", "why do leaves fall", "where is the key", "can you come", but not "what time
 * it opens" or "what matters is the price"
 */
const SURELY_ASKS = new RegExp(
  String.raw`^(?:${[
    String.raw`(?:who|whom|whose|what|when|where|why|how|which)(?: (?!${SUBJECT}\b)\w+){0,3}? (?:do|does|did|can|could|will|would|should)(?:n['’]t)? ${SUBJECT}`,
    String.raw`(?:what|when|where|why|how) (?:do|does|did)(?:n['’]t)? [\w’']+ (?!(?:is|are|was|were)\b)\w+`,
    `(?:when|(?:whose|which|how) [\\w’']+) (?:is|are|was|were) ${SUBJECT}(?!.* (?:is|are|was|were)\\b)`,
    "what [\\w’']+ (?:is|are|was|were) (?:you|we|they|he|she|it)",
    String.raw`who (?:are|were|can|could|will|would|should|\w+s) [\w’']+`,
    '(?:can|could|may|shall|should) i',
    String.raw`what (?:is|are|was|were) (?:the|your|my|our|his|her|their) (?!most\b)\w+`,
    String.raw`(?:where|why|how) (?:is|are|was|were) [\w’']+`,
    // But "did it already"
    `(?:do|have|did)(?:n['’]t)? (?:you|we|they|he|she)`,
    `(?:is|are|was|were|does|can|could|will|would)(?:n['’]t)? (?:you|we|they|he|she|it|there|this|that|the|your|my|our|their|his|her|any(?:one|body))`,
  ].join('|')})\b(?! (?:is|are|was|were)\b)`,
  'i',
);

/** "The problem, of course, is the price", "it is small, but does the job": the verb goes on with what stands before it. */
const GOES_ON =
  /, (?:[^,]+, |(?:and|but|or) )(?:is|are|was|were|does) (?!(?:you|we|they|he|she|it|there)\b)[^,]*$/i;
/** "So is the coffee", "so are you": too */
const SAYS_TOO =
  /\bso (?:is|are|was|were|do|does|did|can|could|will|would) (?:(?:the|my|your|our|his|her|their) )?\w+$/i;

const CLOSING_QUESTION_MARKS = /(?<!\?)\?+(?=["'”’)\]]*(?:\s|$))/g;
const ADDRESS = /[/=&]|\.[a-z]{2,}$/i;
const LEAD_INS = new RegExp(String.raw`^(?:${LEAD_IN}\b[ ,]*){1,4}(?=\w)`, 'i');
const ONLY_A_TAG = new RegExp(`^${TAG}$`, 'i');

function readClause(clause: string): Reading {
  const words = trimBothOf(clause, /[-–—"'“”‘’()[\]\s]/);
  if (ONLY_A_TAG.test(words)) return 'asks';
  const bare = words.replace(LEAD_INS, '');
  // "What a beautiful day" opens like a question, and "send it now or later" offers a choice.
  if (TELLS.test(bare)) return / or /i.test(bare) ? 'may ask' : 'tells';
  if (ASKS.test(bare)) return 'asks';
  // "I don't know, maybe on Tuesday?" and "thanks, and you?", but "please send it, Sara?"
  return words.includes(' ') ? 'may ask' : 'unknown';
}

const CLOSING_STOP = /(?<![.\s])\.(?=["'”’)\]]*(?:\s|$))/g;

/** "Mr. Ahmed", "6 p.m. Sunday": the stop is that of the word, and a capital behind it proves nothing. */
function endsSentence(text: string, stop: number): boolean {
  const next = /[\p{L}\p{N}]/u.exec(text.slice(stop + 1))?.[0].toLowerCase() ?? 'a';
  return opensSentence(`${text.slice(0, stop + 1)} ${next}`, stop + 2);
}

/** "What time does it open." becomes a question. */
export function markSureQuestions(text: string, isSaid?: IsSaidEnd): string {
  return text.replace(CLOSING_STOP, (stop, offset: number) => {
    if (isSaid?.(text.slice(0, offset), stop) || !endsSentence(text, offset)) return stop;
    const sentence = text.slice(sentenceStart(text, offset), offset).trim();
    if (NON_LATIN_LETTER.test(sentence) || ADDRESS.test(trailingRun(sentence, /\S/))) return stop;
    // "Can you come, Sara": a name or "please" says nothing of it.
    const last = sentence.split(/[,;:–—]\s+/).findLast((clause) => clause.includes(' ')) ?? '';
    if (SAYS_TOO.test(sentence) || GOES_ON.test(sentence)) return stop;
    // "My sister, who is a nurse"
    const asked = /^who\b/i.test(last) ? sentence : last;
    return SURELY_ASKS.test(asked.replace(LEAD_INS, '')) ? '?' : stop;
  });
}

/** `demoted` holds the sentences that lost their question mark, shortened for the log. */
export function demoteFalseQuestions(text: string, isSaid?: IsSaidEnd): { text: string; demoted: string[] } {
  const demoted: string[] = [];
  const result = text.replace(CLOSING_QUESTION_MARKS, (marks, offset: number) => {
    if (isSaid?.(text.slice(0, offset), '?')) return marks;
    const start = sentenceStart(text, offset + 1);
    const sentence = text.slice(start, offset).trim();
    // Other scripts have passes of their own.
    if (!sentence || NON_LATIN_LETTER.test(sentence) || ADDRESS.test(trailingRun(sentence, /\S/)))
      return marks;
    // A tag needs something before it: "You're joking, right? Right?"
    const isLoneTag = ONLY_A_TAG.test(sentence) && !/\?\s*$/.test(text.slice(0, start));
    if (!isLoneTag && readSentence(sentence, readClause) !== 'tells') return '?';
    demoted.push(
      sentence.length > LONGEST_RECORDED ? `${sentence.slice(0, LONGEST_RECORDED - 3)}...` : sentence,
    );
    return sentence.endsWith('.') ? '' : '.';
  });
  return { text: result, demoted };
}
