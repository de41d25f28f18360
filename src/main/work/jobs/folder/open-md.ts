// OPEN.md: what comes next, and the job's questions with the open ones first.
import { asNumber, asString, isFiniteNumber, oneOf } from '../../../../shared/basics/records.ts';
import { QUESTION_KINDS } from '../../../../shared/jobs/views.ts';
import type { JobQuestion } from '../record/model.ts';
import { oneLine } from '../record/text.ts';
import { commentFor, readComment } from './item-comment.ts';
import { linesOf, NOTHING } from './lines.ts';

const QUESTION_CHARS = 300;
const ANSWER_CHARS = 200;

function questionLine(question: JobQuestion): string {
  const { kind, milestoneId, text, answer } = question;
  const box = answer === null ? '[ ]' : '[x]';
  const about = milestoneId ? ` (${milestoneId})` : '';
  const answered = answer === null ? '' : ` → ${oneLine(answer, ANSWER_CHARS)}`;
  return `- ${box} ${kind}${about}: ${oneLine(text, QUESTION_CHARS)}${answered} ${commentFor(question)}`;
}

export function renderOpenMd(questions: readonly JobQuestion[], statusLine: string): string {
  const open = questions.filter(({ answer }) => answer === null);
  const answered = questions.filter(({ answer }) => answer !== null);
  const list = [...open, ...answered].map(questionLine).join('\n') || '- none';
  return `# Open\n\n## Next\n\n${oneLine(statusLine) || NOTHING}\n\n## Questions\n\n${list}\n`;
}

function readQuestion(line: string): JobQuestion | null {
  const stored = line.startsWith('- [') ? readComment(line) : null;
  if (typeof stored?.id !== 'string') return null;
  return {
    id: stored.id,
    milestoneId: asString(stored.milestoneId) || null,
    kind: oneOf(stored.kind, QUESTION_KINDS, 'question'),
    text: asString(stored.text),
    detail: asString(stored.detail),
    askedAt: asNumber(stored.askedAt),
    answer: typeof stored.answer === 'string' ? stored.answer : null,
    answeredAt: isFiniteNumber(stored.answeredAt) ? stored.answeredAt : null,
    key: asString(stored.key),
  };
}

export function parseOpenMd(text: string): JobQuestion[] {
  return linesOf(text).flatMap((line) => readQuestion(line) ?? []);
}
