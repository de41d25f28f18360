// A rising voice makes the recogniser end a statement with a question mark. This turns those back into full stops.
import { NON_LATIN_LETTER } from '../../../../shared/language/scripts.ts';
import { sentenceStart } from '../../../../shared/text/sentences.ts';
import { trailingRun, trimEndOf, trimStartOf, wordAfter } from '../../../../shared/text/spacing.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { canBeAdjective, canBeVerb } from '../words/word-forms.ts';
import { isFragment } from '../format/short-dictation.ts';

const LONGEST_RECORDED = 60;

const WH_WORD = 'who, whom, whose, what, when, where, why, how, which';
const AUXILIARY =
  'is, are, was, were, am, do, does, did, can, could, will, would, shall, should, may, might, must, have, has, had';
const OTHER_OPENER = `
  whatever, be, any, anyone, anybody, anything, ain't, aren't, isn't, wasn't, weren't, don't, doesn't, didn't, can't,
  couldn't, won't, wouldn't, shouldn't, haven't, hasn't, hadn't, let's, wanna, gonna, want, need, got,
  ever, mind, know, feel like, been, make sense, makes sense, up for, fancy, care to, remember, guess who, guess what,
  sure you, if i, if we, with you if,
  i was wondering, i was thinking, i was hoping`;
const SUBJECT = `
  i, you, we, they, he, she, it, there, that, this, your, my, our, their, his, her, its, anyone, anybody, somebody,
  someone`;
const TAG = `
  right, correct, yeah, yes, no, ok, okay, huh, eh, agreed, deal, or not, or what, innit, isn't it, is it, aren't you,
  aren't we, aren't they, are you, are we, am i, don't you, do you, doesn't it, didn't you, did you, can you,
  can't you, could you, would you, will you, won't you, should we, shouldn't we, have you, haven't you, hasn't it,
  you know, then`;
const LEAD_IN = anyOf(
  'so, wait, hang on, hold on, wow, and, but, ok, okay, well, then, now, yeah, yes, no, oh, hey, hi, like, i mean, actually, basically',
);

const LEAD_INS = new RegExp(String.raw`^(?:(?:${LEAD_IN}|um+|uh+|er+)\b[ ,]*){1,4}`, 'i');
const OPENS_A_QUESTION = new RegExp(
  String.raw`^${anyOf(`${WH_WORD}, ${AUXILIARY}, ${OTHER_OPENER}`)}\b`,
  'i',
);
const INVERSION = new RegExp(String.raw`\b${anyOf(AUXILIARY)}(?:n?'t)?\s+${anyOf(SUBJECT)}\b`, 'i');
const CLAUSE_BREAK = /[,;:–—]\s+(?:or\s+)?["“(]?/;
const ONLY_A_TAG = new RegExp(`^${anyOf(TAG)}$`, 'i');
const ENDS_A_QUESTION = new RegExp(String.raw`(?:[,\s]${anyOf(TAG)}|\b${anyOf(WH_WORD)})$`, 'i');

const CLOSING_QUESTION_MARKS = /(?<!\?)\?+(?=["'”’)\]]*(?:\s|$))/g;
const ADDRESS = /[/=&]|\.[a-z]{2,}$/i;

const STATES = new RegExp(
  String.raw`^${anyOf(SUBJECT)}\b|\b(?:${anyOf(AUXILIARY)}|\w+n't|\w+'(?:s|re|ll|ve|d))\b`,
  'i',
);
/** Nobody tells others what they do: "You're leaving on Monday?" */
const ABOUT_YOU = /^you(?:'\w+)? \w/i;

/** "Ready to go?", "Three weeks for a passport?" and "The red one or the blue one?" state nothing, and order nothing. */
function isElliptical(clause: string): boolean {
  const first = wordAfter(clause, 0);
  return !STATES.test(clause) && !(canBeVerb(first) && !canBeAdjective(first));
}

/** "Coffee?", "Same time tomorrow?", "And you?", "You free tonight?" */
function statesNothing(sentence: string, clauses: readonly string[]): boolean {
  return (
    isFragment(sentence.replace(/^you\b|\byou$/i, '')) ||
    clauses.every((clause) => ABOUT_YOU.test(clause) || isElliptical(clause))
  );
}

function readsAsQuestion(sentence: string): boolean {
  const words = trimStartOf(sentence, /[-–—"'“”‘’()[\]\s]/).replaceAll('’', "'");
  const bare = trimEndOf(words, /["'”)\]\s]/);
  // "Hey Tom, where's the report?", "If it rains, is the game off?"
  const clauses = words.split(CLAUSE_BREAK).map((clause) => clause.replace(LEAD_INS, ''));
  return (
    words === '' ||
    clauses.some((clause) => OPENS_A_QUESTION.test(clause)) ||
    INVERSION.test(words) ||
    ENDS_A_QUESTION.test(bare) ||
    (!ONLY_A_TAG.test(bare) && statesNothing(bare, clauses))
  );
}

/** `demoted` holds the sentences that lost their question mark, shortened for the log. */
export function demoteFalseQuestions(text: string): { text: string; demoted: string[] } {
  const demoted: string[] = [];
  const result = text.replace(CLOSING_QUESTION_MARKS, (marks, offset: number) => {
    const start = sentenceStart(text, offset + 1);
    const sentence = text.slice(start, offset).trim();
    // Other scripts have passes of their own.
    if (!sentence || NON_LATIN_LETTER.test(sentence) || ADDRESS.test(trailingRun(sentence, /\S/)))
      return marks;
    // "Any questions? No? Good.", "You're joking, right? Right?"
    const followsQuestion = /\?\s*$/.test(text.slice(0, start)) && ONLY_A_TAG.test(sentence);
    if (followsQuestion || readsAsQuestion(sentence)) return '?';
    demoted.push(
      sentence.length > LONGEST_RECORDED ? `${sentence.slice(0, LONGEST_RECORDED - 3)}...` : sentence,
    );
    return sentence.endsWith('.') ? '' : '.';
  });
  return { text: result, demoted };
}
