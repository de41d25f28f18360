// How a coding agent ended by its own last words: finished, with something left, or on a question. A model reads them, since
// every agent words that in its own way.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { oneOf } from '../../../../shared/basics/records.ts';
import { SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { cutText, cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { askWord } from '../../../agent/loop/ask-word.ts';
import { withoutSecrets } from '../../../core/files/secret-text.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { MARKER } from '../launch/script-facts.ts';
import { cleanLines } from '../records/log-text.ts';

const PROMPT = serverPrompt('agent-coding-ending', 1);
const LINES_READ = 40;
/** Of a longer text only the end is looked at, where it comes to its point. */
const MOST_CHARS = 4000;
const JOB_CHARS = 3000;
const QUESTION_CHARS = 280;
const ASK_MS = 15 * SECOND_MS;
const ANSWERS_KEPT = 20;

const RULE_LINE = /^[\s─━═\-_*=]{3,}$/;
const IS_QUESTION = /[?؟][\s"')*_]*$/;

/** The last ones that say anything. `lines` are the log's, cleaned. */
export function finalLines(lines: readonly string[], count = 10): string[] {
  const found: string[] = [];
  for (let at = lines.length - 1; at >= 0 && found.length < count; at--) {
    const line = lines[at]?.trimEnd() ?? '';
    if (line && !line.startsWith(MARKER) && !RULE_LINE.test(line)) found.push(line.slice(-MOST_CHARS));
  }
  return found.reverse();
}

export interface AgentEnding {
  /** "told" where only words were asked for, such as a review, and "open" where it tells of no work. */
  word: 'done' | 'told' | 'part' | 'open';
  /** What it asks the person; empty when it asks nothing. */
  question: string;
}

export const UNTOLD: AgentEnding = { word: 'open', question: '' };

/** By what was told. A job is looked at more than once. */
const answers = new Map<string, Promise<string>>();

async function ask(told: string): Promise<string> {
  const task = { id: 'coding', signal: AbortSignal.timeout(ASK_MS) };
  const reply = await within(ASK_MS, askWord({ task }, 'ending', `${PROMPT}\n\n${told}`), '').catch(() => '');
  return reply.toLowerCase().replace(/[^a-z]/g, '');
}

/** `job` is what it was asked to do. Where no model can say, a question is one that stands at the very end. */
export async function endingOf(output: string, job = ''): Promise<AgentEnding> {
  const lastWords = finalLines(cleanLines(output), LINES_READ).join('\n').slice(-MOST_CHARS);
  if (!lastWords) return UNTOLD;
  const asked = job && `The job:\n${cutText(job, JOB_CHARS)}\n\n`;
  const told = withoutSecrets(`${asked}Its last words:\n${lastWords}`);
  const answer = answers.get(told) ?? ask(told);
  setKeepingLast(answers, told, answer, ANSWERS_KEPT);
  const word = await answer;
  const isTold = ['asks', 'done', 'told', 'part', 'open'].includes(word);
  if (!isTold) answers.delete(told);
  const asks = isTold ? word === 'asks' : IS_QUESTION.test(lastWords);
  const sentences = lastWords.split(/(?<=[.?؟!])\s+|\n/);
  const question = asks
    ? (sentences.findLast((each) => IS_QUESTION.test(each)) ?? sentences.at(-1) ?? '')
    : '';
  return {
    word: oneOf(word, ['done', 'told', 'part'], 'open'),
    question: cutWithEllipsis(question.replace(/^[-*>#\s]+/, ''), QUESTION_CHARS),
  };
}
