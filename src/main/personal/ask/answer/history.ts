// What a question is told of the conversation before it.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import type { AskTurn } from '../../../../shared/ask/records.ts';
import { cutText, shortenLine } from '../../../../shared/text/cut.ts';
import { openingWords, wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { withReferences } from '../../../agent/runs/start/start-run.ts';

/** A question of the same chat, and what was answered. */
export interface AskExchange {
  question: string;
  answer: string;
}

type HistoryTurn = Pick<AskTurn, 'role' | 'text'>;

/** A question without an answer right after it is left out. The model gets no password that was in either. */
export function historyFrom(turns: readonly HistoryTurn[]): AskExchange[] {
  return turns.flatMap((turn, at) => {
    const next = turns[at + 1];
    if (turn.role !== 'user' || next?.role !== 'assistant') return [];
    return [{ question: withReferences(turn.text), answer: withReferences(next.text) }];
  });
}

const RECENT = 3;
const LISTED = 3;
const QUESTION_CHARS = 200;
const LISTED_QUESTION_CHARS = 100;
const ANSWER_CHARS = 240;

const MARKS = /\s?\[(?:[^[\]\n]*@[^[\]\n]*|(?:note|mem|src|dict|run|rem|doc|cmt):[^[\]\n]*)\]/g;
const SENTENCE = /[^.!?؟]*[.!?؟]+|[^.!?؟]+$/g;

/** The first two sentences. */
function answerGist(answer: string): string {
  const plain = collapseSpaces(
    answer
      .replace(MARKS, '')
      .replace(/^\s*(?:[-*•]|\d+[.)])\s+/gm, '')
      .replace(/\*\*|__|`/g, ''),
  );
  const sentences = plain.match(SENTENCE) ?? [];
  return shortenLine(
    sentences
      .slice(0, 2)
      .map((sentence) => sentence.trim())
      .join(' '),
    ANSWER_CHARS,
  );
}

export function historyBlock(history: readonly AskExchange[]): string {
  if (history.length === 0) return '';
  const earlier = history.slice(0, -RECENT).slice(-LISTED);
  const listed = earlier
    .map(({ question }) => `"${shortenLine(question, LISTED_QUESTION_CHARS)}"`)
    .join('; ');
  return [
    'Earlier in this conversation, in short (for context only — cite the material, not this):',
    ...(listed ? [`Asked before that: ${listed}`] : []),
    ...history
      .slice(-RECENT)
      .flatMap(({ question, answer }) => [
        `Q: ${shortenLine(question, QUESTION_CHARS)}`,
        `A: ${answerGist(answer)}`,
      ]),
    '',
  ].join('\n');
}

const CONTEXT_CHARS = 600;
const LEANING_WORDS = 14;
const SHORT_WORDS = 5;

const OPENS = openingWords('and|but|so|also|then|ok|okay|what about|how about');
const OPENS_AR = /^(?:و |طب|طيب|بس |ماذا عن|وماذا|وليه|وامتي|ومين|وايه)/;
const LEANS = wholeWords('it|its|that|those|these|they|them|their|he|him|his|she|her|same|else');
const LEANS_AR = /(?:^| )(?:ده|دي|دا|هو|هي|هم|دول|كده|نفس)(?= |$)/;

export interface FollowUp {
  /** The question before, when this one may need it; else empty. */
  context: string;
  /** This one also means that question's period and kind. */
  carry: boolean;
}

export function followUpContext(question: string, history: readonly AskExchange[]): FollowUp {
  const earlier = history.at(-1)?.question ?? '';
  if (!earlier) return { context: '', carry: false };
  const text = question.trim();
  const folded = normalizeForMatch(text);
  const words = splitWords(text).length;
  const leans = words <= LEANING_WORDS && (LEANS.test(text) || LEANS_AR.test(folded));
  const carry = OPENS.test(text) || OPENS_AR.test(folded) || leans;
  return carry || words <= SHORT_WORDS
    ? { context: cutText(earlier, CONTEXT_CHARS), carry }
    : { context: '', carry: false };
}
