// The texts that an answer is turned into: notes, their items, and a task for the agent.
import { markdownToPlain } from '../markdown/plain-text.ts';
import { normalizeForMatch } from '../language/arabic.ts';
import { cutText } from '../text/cut.ts';
import { openingWords } from '../text/phrases.ts';
import { collapseSpaces } from '../text/strings.ts';
import type { AskAction } from './actions.ts';
import { answerPlainText, withoutKeys } from './citation-marks.ts';

const MAX_TODOS = 20;
const MAX_TODO_CHARS = 300;
const LEAST_WORDS = 3;
const MAX_TASK = 3000;
const MAX_TASK_ANSWER = MAX_TASK - 400;
const MAX_ARG = 200;
const MAX_QUESTION = 300;
const MAX_LISTED_QUESTION = 120;

const LIST_ITEM = /^\s*(?:[-*•]|\d+[.)])\s+(?:\[[ x]\]\s+)?(.*\S)/gim;
const BETWEEN_SENTENCES = /(?<=[.!?؟])\s+|\n+/;

/** "I found nothing that you promised", "There are no open tasks", but not "No, first call Sam" */
const NOTHING = openingWords(
  '(?:(?:I|you|there) (?:found|find|see|have|had|made|promised|is|are|was|were) )?(?:nothing|none|no(?!,))',
  "I (?:did|do|could|can)(?:n['’]t| ?not) (?:find|see|have)",
);
/** Of a folded text. */
const NOTHING_AR =
  /^(?:لم (?:اجد|اعثر|ار)|لا (?:يوجد|توجد|شيء)|ما لقيت|ليست? (?:لديك|عندك|هناك)|ما ?في|مفيش)(?= |$)/;

/** "I found no meetings, but you promised Ben the slides", and not "but I can look again" */
const BUT = /[,،]\s*(?:but (?!I\b)|و?لكن(?!ن?ي))/i;

function tellsOfNothing(sentence: string): boolean {
  return !BUT.test(sentence) && (NOTHING.test(sentence) || NOTHING_AR.test(normalizeForMatch(sentence)));
}

/** The items of its lists; without one, its sentences, but for those that tell of nothing. */
export function todosFrom(answer: string): string[] {
  const listed = Array.from(withoutKeys(answer).matchAll(LIST_ITEM), ([, item = '']) => item);
  const sentences = () =>
    answerPlainText(answer)
      .split(BETWEEN_SENTENCES)
      .filter((sentence) => collapseSpaces(sentence).split(' ').length >= LEAST_WORDS)
      .filter((sentence) => !tellsOfNothing(sentence));
  const items = new Map<string, string>();
  for (const candidate of listed.length > 0 ? listed : sentences()) {
    const text = collapseSpaces(markdownToPlain(candidate)).replace(/[.;,]$/, '');
    const key = normalizeForMatch(text);
    if (text && !items.has(key)) items.set(key, cutText(text, MAX_TODO_CHARS));
    if (items.size === MAX_TODOS) break;
  }
  return [...items.values()];
}

export function answerNote(question: string, answer: string): string {
  return [collapseSpaces(question), withoutKeys(answer)].filter(Boolean).join('\n\n');
}

export function checklistNote(question: string, items: readonly string[]): string {
  const about = cutText(collapseSpaces(question), MAX_LISTED_QUESTION);
  return [about ? `To do: ${about}` : 'To do', ...items.map((item) => `- [ ] ${item}`)].join('\n');
}

export function agentTaskFor(kind: AskAction, question: string, answer: string, arg = ''): string {
  const plain = cutText(answerPlainText(answer), MAX_TASK_ANSWER);
  const detail = cutText(collapseSpaces(arg), MAX_ARG);
  const asked = cutText(collapseSpaces(question), MAX_QUESTION);
  if (kind === 'email') {
    const to = detail && ` to ${detail}`;
    return `Write an email${to} with the following, and show it to me before it is sent.\n\n${plain}`;
  }
  if (kind === 'calendar') return `Add this to my calendar${detail && ` ${detail}`}.\n\n${plain}`;
  const lead = asked && `I asked: ${asked}\n`;
  return cutText(`${lead}Here is what you found:\n${plain}\n\nNow do it for me.`, MAX_TASK);
}
